import type { Provider } from '@angular/core';
import type { Routes } from '@angular/router';
import { HouseholdService } from '@app/colaborador/agregados/household-service';
import { DocumentsService } from '@app/colaborador/documentos/documents-service';
import { GeneralInfoService } from '@app/colaborador/empresarial/general-info-service';
import { AddressesService } from '@app/colaborador/enderecos/addresses-service';
import { SchoolsService } from '@app/colaborador/estabelecimentos/schools-service';
import { IdentificationService } from '@app/colaborador/identificacao/identification-service';
import { PayrollRecordService } from '@app/colaborador/processamento/payroll-record-service';
import { ExpensesService } from '@app/expenses/expenses-service';
import { TravelService } from '@app/expenses/travels/travel-service';
import { TrainingService } from '@app/rez/training-service';
import { AvailabilityService } from '@app/timegest/availability/availability-service';
import { TimegestEventsService } from '@app/timegest/events/events-service';
import { ExtraWorkService } from '@app/timegest/requests/extra-work/extra-work-service';
import { DetalheGenericoMobile } from './approval/detalhe-generico-mobile';
import { fitsActivity } from './workflow-places';

/**
 * The approval pages have their own instances of these services. So their data never mixes with
 * that of the employee's screens.
 */
const WorkflowDetailsModule: Provider[] = [
  IdentificationService,
  AddressesService,
  PayrollRecordService,
  HouseholdService,
  SchoolsService,
  DocumentsService,
  GeneralInfoService,
  TimegestEventsService,
  ExtraWorkService,
  AvailabilityService,
  ExpensesService,
  TravelService,
  TrainingService,
];

const changedFields = () => import('./record-changes/changed-field-pages');
const cardPairs = () => import('./record-changes/card-pair-pages');
const time = () => import('./time/time-pages');

/** A page for each route that `detailRouteOf` gives. No kind of request leads to `Generico`. */
const PAGES: Routes = [
  {
    path: 'Identificacao',
    loadComponent: async () => (await changedFields()).IdentificationApprovalDetail,
  },
  { path: 'Enderecos', loadComponent: async () => (await changedFields()).AddressesApprovalDetail },
  {
    path: 'ElementosRetributivos',
    loadComponent: async () => (await changedFields()).PayrollApprovalDetail,
  },
  { path: 'Agregados', loadComponent: async () => (await cardPairs()).HouseholdApprovalDetail },
  { path: 'Documentos', loadComponent: async () => (await cardPairs()).DocumentsApprovalDetail },
  { path: 'EstabEnsino', loadComponent: async () => (await cardPairs()).SchoolApprovalDetail },
  {
    path: 'RenovacaoContrato',
    loadComponent: async () =>
      (await import('./record-changes/contract-renewal-page')).ContractRenewalApprovalDetail,
  },
  { path: 'Ausencias', loadComponent: async () => (await time()).AbsenceApprovalDetail },
  { path: 'Ferias', loadComponent: async () => (await time()).HolidaysApprovalDetail },
  { path: 'Tarefas', loadComponent: async () => (await time()).TasksApprovalDetail },
  { path: 'Marcacoes', loadComponent: async () => (await time()).MarkingsApprovalDetail },
  { path: 'TrocaHorario', loadComponent: async () => (await time()).ScheduleSwapApprovalDetail },
  { path: 'Disponibilidade', loadComponent: async () => (await time()).AvailabilityApprovalDetail },
  {
    path: 'TrabalhoSuplementar',
    loadComponent: async () => (await import('./time/extra-work-page')).ExtraWorkApprovalDetail,
  },
  {
    path: 'Despesas',
    loadComponent: async () => (await import('./expenses/report-page')).ExpenseReportApprovalDetail,
  },
  {
    path: 'Adiantamentos',
    loadComponent: async () => (await import('./expenses/advance-page')).AdvanceApprovalDetail,
  },
  {
    path: 'Viagens',
    loadComponent: async () => (await import('./expenses/travel-page')).TravelApprovalDetail,
  },
  {
    path: 'RezActionCandidate',
    loadComponent: async () => (await import('./training/training-page')).TrainingApprovalDetail,
  },
  {
    path: 'Generico',
    loadComponent: async () =>
      (await import('./record-changes/generic-page')).GenericApprovalDetail,
  },
];

export default [
  {
    path: '',
    component: DetalheGenericoMobile,
    providers: WorkflowDetailsModule,
    canActivate: [fitsActivity],
    // Runs `fitsActivity` also when only the child page changes.
    runGuardsAndResolvers: 'always',
    children: PAGES,
  },
] satisfies Routes;

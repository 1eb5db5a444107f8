import type { FeatureModuleDescriptor } from '@shell/environment';
import { HouseholdService } from './agregados/household-service';
import { BirthdaysService } from './aniversarios/birthdays-service';
import { CompanyInfoService } from './empresarial/company-info-service';
import { ProfessionalInfoService } from './empresarial/professional-info-service';
import { DeclarationsService } from './documentos/declaracoes/declarations-service';
import { DocumentsService } from './documentos/documents-service';
import { InstitutionalDocumentsService } from './documentos/institutional-documents-service';
import { AddressesService } from './enderecos/addresses-service';
import { SchoolsService } from './estabelecimentos/schools-service';
import { IdentificationService } from './identificacao/identification-service';
import { QualificationsService } from './identificacao/qualifications-service';
import { DynamicAttributesService } from './processamento/atributos/dynamic-attributes-service';
import { WithholdingEntitiesService } from './processamento/entidades/withholding-entities-service';
import { PayrollRecordService } from './processamento/payroll-record-service';
import { ProfessionalService } from './profissional/professional-service';
import { PayslipsService } from './processamento/recibos/payslips-service';
import { RemunerationsService } from './processamento/remuneracoes/remunerations-service';

/** The employee record. Its screens share one instance of each service. */
export const colabModule: FeatureModuleDescriptor = {
  declarations: [],
  imports: [],
  startsWithoutMask: true,
  providers: [
    IdentificationService,
    QualificationsService,
    AddressesService,
    HouseholdService,
    SchoolsService,
    DocumentsService,
    InstitutionalDocumentsService,
    DeclarationsService,
    RemunerationsService,
    DynamicAttributesService,
    WithholdingEntitiesService,
    PayslipsService,
    PayrollRecordService,
    CompanyInfoService,
    ProfessionalInfoService,
    ProfessionalService,
    BirthdaysService,
  ],
  routes: [
    {
      path: 'Pessoal',
      loadComponent: () => import('./pessoal/pessoal-mobile').then((file) => file.PessoalMobile),
    },
    {
      path: 'Empresarial',
      loadComponent: () => import('./empresarial/empresarial').then((file) => file.Empresarial),
    },
    {
      path: 'Profissional',
      children: [
        {
          path: '',
          loadComponent: () =>
            import('./profissional/professional').then((file) => file.Professional),
        },
        {
          path: 'FuncoesInternasDesc',
          loadComponent: () =>
            import('./profissional/funcoes-descricao').then((file) => file.FuncoesDescricao),
        },
      ],
    },
    {
      path: 'Documentos',
      loadComponent: () =>
        import('./documentos/documentos-mobile').then((file) => file.DocumentosMobile),
    },
    {
      path: 'Processamento',
      loadComponent: () =>
        import('./processamento/processamento-mobile').then((file) => file.ProcessamentoMobile),
    },
    {
      path: 'Aniversarios',
      loadComponent: () => import('./aniversarios/aniversario').then((file) => file.Aniversario),
    },
  ],
};

import type { FeatureModuleDescriptor } from '@shell/environment';
import { HouseholdService } from './agregados/household-service';
import { BirthdaysService } from './aniversarios/birthdays-service';
import { CompanyInfoService } from './empresarial/company-info-service';
import { ProfessionalInfoService } from './empresarial/professional-info-service';
import { AddressesService } from './enderecos/addresses-service';
import { SchoolsService } from './estabelecimentos/schools-service';
import { IdentificationService } from './identificacao/identification-service';
import { QualificationsService } from './identificacao/qualifications-service';
import { PayrollRecordService } from './processamento/payroll-record-service';
import { ProfessionalService } from './profissional/professional-service';

/** The employee record. Its screens share one instance of each service; its own path opens none. */
export const colabModule: FeatureModuleDescriptor = {
  declarations: [],
  imports: [],
  providers: [
    IdentificationService,
    QualificationsService,
    AddressesService,
    HouseholdService,
    SchoolsService,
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
      path: 'Aniversarios',
      loadComponent: () => import('./aniversarios/aniversario').then((file) => file.Aniversario),
    },
  ],
};

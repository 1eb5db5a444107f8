import type { FeatureModuleDescriptor } from '@shell/environment';
import { HouseholdService } from './agregados/household-service';
import { AddressesService } from './enderecos/addresses-service';
import { SchoolsService } from './estabelecimentos/schools-service';
import { IdentificationService } from './identificacao/identification-service';
import { QualificationsService } from './identificacao/qualifications-service';
import { PayrollRecordService } from './processamento/payroll-record-service';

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
  ],
  routes: [
    {
      path: 'Pessoal',
      loadComponent: () => import('./pessoal/pessoal-mobile').then((file) => file.PessoalMobile),
    },
  ],
};

import type { FeatureModuleDescriptor } from '@shell/environment';
import { AdvanceService } from './advances/advance-service';
import { ExpensesTempService } from './displacement/expenses-temp-service';
import { ExpensesService } from './expenses-service';
import { ExpenseFavoritesService } from './line/expense-favorites-service';
import { CompanyLookupService } from './travels/company-lookup-service';
import { TravelService } from './travels/travel-service';

/** The area for expenses, advances and trips. Its screens share one instance of each service. */
export const expModule: FeatureModuleDescriptor = {
  declarations: [],
  imports: [],
  providers: [
    ExpensesService,
    ExpenseFavoritesService,
    ExpensesTempService,
    AdvanceService,
    TravelService,
    CompanyLookupService,
  ],
  routes: [
    {
      path: 'Relatorio',
      children: [
        {
          path: '',
          loadComponent: () =>
            import('./report/relatorio-mobile').then((file) => file.RelatorioMobile),
        },
        {
          path: 'Despesa',
          loadComponent: () => import('./line/despesa-mobile').then((file) => file.DespesaMobile),
        },
        {
          path: 'Deslocacao',
          loadComponent: () =>
            import('./displacement/deslocacoes-form').then((file) => file.DeslocacoesForm),
        },
      ],
    },
    {
      path: 'Adiantamento',
      children: [
        {
          path: '',
          loadComponent: () =>
            import('./advances/advances-screen').then((file) => file.AdvancesScreen),
        },
        {
          path: 'AdiantamentoForm',
          loadComponent: () =>
            import('./advances/advancement-form').then((file) => file.AdvancementForm),
        },
      ],
    },
    {
      path: 'Viagens',
      children: [
        {
          path: '',
          loadComponent: () => import('./travels/travel-tabs').then((file) => file.TravelTabs),
        },
        {
          path: 'viagen',
          loadComponent: () =>
            import('./travels/form/travel-form-screen').then((file) => file.TravelFormScreen),
        },
        {
          path: 'detail',
          loadComponent: () =>
            import('./travels/detail/travel-detail').then((file) => file.TravelDetail),
        },
      ],
    },
  ],
};

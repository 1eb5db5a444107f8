import type { FeatureModuleDescriptor } from '@shell/environment';
import { ExpensesTempService } from './displacement/expenses-temp-service';
import { ExpensesService } from './expenses-service';
import { ExpenseFavoritesService } from './line/expense-favorites-service';

/** Expenses, advances and travels. Its screens share one of each service; its own path opens none. */
export const expModule: FeatureModuleDescriptor = {
  declarations: [],
  imports: [],
  providers: [ExpensesService, ExpenseFavoritesService, ExpensesTempService],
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
  ],
};

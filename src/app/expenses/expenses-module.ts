import type { FeatureModuleDescriptor } from '@shell/environment';
import { ExpensesService } from './expenses-service';

/** Expenses, advances and travels. Its screens share one of each service; its own path opens none. */
export const expModule: FeatureModuleDescriptor = {
  declarations: [],
  imports: [],
  providers: [ExpensesService],
  routes: [
    {
      path: 'Relatorio',
      children: [],
    },
  ],
};

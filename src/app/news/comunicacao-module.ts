import type { FeatureModuleDescriptor } from '@shell/environment';
import { NewsListComponent } from './news-list';

/** The organisation's news. */
export const comunicacaoModule: FeatureModuleDescriptor = {
  declarations: [],
  imports: [],
  routes: [
    { path: '', pathMatch: 'full', component: NewsListComponent },
    {
      path: 'DetalhesNoticia',
      loadComponent: () => import('./news-detail').then((file) => file.NewsDetail),
    },
  ],
};

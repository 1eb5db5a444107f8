import type { FeatureModuleDescriptor } from '@shell/environment';
import { WorkflowService } from '@shell/workflow/workflow-service';
import { Decisions } from './decisions';
import { AtividadesMobile } from './inbox/atividades-mobile';
import { ListaAtividades } from './inbox/lista-atividades';
import { Workflow } from './workflow';
import { hasModel } from './workflow-places';

/**
 * The approvals area. Its own `WorkflowService` keeps the request that the approver has selected.
 */
export const workflowModule: FeatureModuleDescriptor = {
  declarations: [],
  imports: [],
  providers: [WorkflowService, Decisions],
  routes: [
    {
      path: '',
      component: Workflow,
      children: [
        { path: '', pathMatch: 'full', component: AtividadesMobile },
        { path: 'Atividades', canActivate: [hasModel], component: ListaAtividades },
        {
          path: 'FluxosTrabalhoDetalhe',
          loadChildren: () => import('./detail.routes'),
        },
      ],
    },
  ],
};

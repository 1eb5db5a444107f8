import { inject } from '@angular/core';
import { Router, type CanActivateFn } from '@angular/router';
import { ownTexts } from '@core/config/own-texts';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { WorkflowService } from '@shell/workflow/workflow-service';
import { detailRouteOf } from './approval-model-code';

const AREA = 'FluxosTrabalho';

export const MODELS_ADDRESS = `/fenwa/${AREA}`;
export const ACTIVITIES_ADDRESS = `${MODELS_ADDRESS}/Atividades`;

export const hasModel: CanActivateFn = () =>
  !!inject(WorkflowService).getSelectedModel() || inject(Router).parseUrl(MODELS_ADDRESS);

/**
 * Lets an approval page open only if it's for the selected request's kind. The page depends on the
 * address, but the request on `WorkflowService`. After "back" they may not match: the page would
 * show one request, and its button would decide on another.
 */
export const fitsActivity: CanActivateFn = ({ firstChild }) => {
  const activity = inject(WorkflowService).getSelectedActivity();
  const page = firstChild?.routeConfig?.path ?? '';
  const fits = activity && ['Generico', detailRouteOf(activity.code_model)].includes(page);
  return fits || inject(Router).parseUrl(ACTIVITIES_ADDRESS);
};

/** Returns a function that resets the breadcrumbs to the one of this area. */
export function injectAreaCrumb(): () => void {
  const toolbar = inject(ToolbarService);
  const ownName = ownTexts({ pt: 'Aprovações', en: 'Approvals' });
  return () => {
    const entry = toolbar.getMenuByRoute(AREA);
    toolbar.resetHeaderLocation();
    toolbar.setHeaderLocation({
      name: entry?.label || ownName(),
      route: AREA,
      group: entry?.viewName,
      order: 0,
    });
  };
}

import { HOST_MENU } from '@framework/frame/toolbar/menu-item';
import type { Host } from '@shell/environment';
import { sampleMenu } from './sample-menu';

/**
 * The sample area of the demo build. It shows the framework's components, and is added in the same
 * way as an organisation's own screens.
 */
export const sampleHost: Host = {
  routes: [{ path: 'Amostras', loadChildren: () => import('./sample.routes') }],
  providers: [{ provide: HOST_MENU, useValue: sampleMenu }],
  views: [
    {
      viewName: 'Amostras_exemplo',
      path: './app/sample/example/viewconfigs/pt/example.viewconfig.json',
    },
    { viewName: 'FenwaAmostras_campos', path: './app/sample/viewconfigs/pt/camposViewConfig.json' },
    { viewName: 'TarveloDatatable', path: './uiDatatable/pt/datatable.viewconfig.json' },
    { viewName: 'TarveloUiErrors', path: './uiErrors/pt/errors.viewconfig.json' },
    {
      viewName: 'Amostras_compras',
      path: './app/sample/tables/viewconfigs/pt/purchases.viewconfig.json',
    },
    {
      viewName: 'FenwaAmostras_ficheiros',
      path: './app/sample/viewconfigs/pt/ficheirosViewConfig.json',
    },
    { viewName: 'TarveloEditorWYSIWYG', path: './editorWYSIWYG/pt/editor-toolbar.viewconfig.json' },
    { viewName: 'TarveloUiRgpdUser', path: './uiRgpd/pt/kel-ng-ui-rgpd-user.viewconfig.json' },
    { viewName: 'TarveloUiRgpdAdmin', path: './uiRgpd/pt/kel-ng-ui-rgpd-admin.viewconfig.json' },
    { viewName: 'TarveloUiRgpdForm', path: './uiRgpd/pt/kel-ng-ui-rgpd-form.viewconfig.json' },
    {
      viewName: 'TarveloUiRgpdDownloadForm',
      path: './uiRgpd/pt/kel-ng-ui-rgpd-download-form.viewconfig.json',
    },
    { viewName: 'AmostraPassos', path: './app/sample/steps/viewconfigs/pt/steps.viewconfig.json' },
  ],
};

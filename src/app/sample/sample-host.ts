import { HOST_MENU } from '@framework/frame/toolbar/menu-item';
import type { Host } from '@shell/environment';
import { sampleMenu } from './sample-menu';

/** The sample area of the demo build: it shows the framework's parts, added as any host would. */
export const sampleHost: Host = {
  routes: [{ path: 'Amostras', loadChildren: () => import('./sample.routes') }],
  providers: [{ provide: HOST_MENU, useValue: sampleMenu }],
  views: [
    // The example screen
    {
      viewName: 'Amostras_exemplo',
      path: './app/sample/example/viewconfigs/pt/example.viewconfig.json',
    },

    // Fields
    { viewName: 'FenwaAmostras_campos', path: './app/sample/viewconfigs/pt/camposViewConfig.json' },

    // Grids
    { viewName: 'TarveloDatatable', path: './uiDatatable/pt/datatable.viewconfig.json' },
    { viewName: 'TarveloUiErrors', path: './uiErrors/pt/errors.viewconfig.json' },
    {
      viewName: 'Amostras_compras',
      path: './app/sample/tables/viewconfigs/pt/purchases.viewconfig.json',
    },

    // Files
    {
      viewName: 'FenwaAmostras_ficheiros',
      path: './app/sample/viewconfigs/pt/ficheirosViewConfig.json',
    },

    // Consents and their editor
    { viewName: 'TarveloEditorWYSIWYG', path: './editorWYSIWYG/pt/editor-toolbar.viewconfig.json' },
    { viewName: 'TarveloUiRgpdUser', path: './uiRgpd/pt/kel-ng-ui-rgpd-user.viewconfig.json' },
    { viewName: 'TarveloUiRgpdAdmin', path: './uiRgpd/pt/kel-ng-ui-rgpd-admin.viewconfig.json' },
    { viewName: 'TarveloUiRgpdForm', path: './uiRgpd/pt/kel-ng-ui-rgpd-form.viewconfig.json' },
    {
      viewName: 'TarveloUiRgpdDownloadForm',
      path: './uiRgpd/pt/kel-ng-ui-rgpd-download-form.viewconfig.json',
    },

    // Steppers
    { viewName: 'AmostraPassos', path: './app/sample/steps/viewconfigs/pt/steps.viewconfig.json' },
  ],
};

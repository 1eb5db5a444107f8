import { inject } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';

const OWN = {
  pt: {
    cancelBtn: 'Cancelar',
    confirmBtn: 'Confirmar',
    confirmTitle: 'Sair sem gravar?',
    confirmMessage: 'As alterações que fez serão perdidas.',
  },
  en: {
    cancelBtn: 'Cancel',
    confirmBtn: 'Confirm',
    confirmTitle: 'Leave without saving?',
    confirmMessage: 'The changes you made will be lost.',
  },
};

/**
 * Returns the button labels of `ConfirmDialogComponent`, and the question whether to leave without
 * saving. They must also show when the server doesn't respond, so they come from the general view
 * as last read, or else from `OWN`. A text that the general view hides is empty.
 */
export function injectQuestionTexts(): (key: keyof typeof OWN.pt) => string {
  const views = inject(KelNgViewConfigService);
  const own = ownTexts(OWN);
  return (key) => {
    const entry = views.getGeneralView()?.view[key];
    return entry ? (entry.visible && entry.label) || '' : own()[key];
  };
}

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
 * Gives the texts of a question, which shows also while the server is silent: as the general view
 * had them last, else our own. An entry that this view hides is empty.
 */
export function injectQuestionTexts(): (key: keyof typeof OWN.pt) => string {
  const views = inject(KelNgViewConfigService);
  const own = ownTexts(OWN);
  return (key) => {
    const entry = views.getGeneralView()?.view[key];
    return entry ? (entry.visible && entry.label) || '' : own()[key];
  };
}

import type { AuthService } from '@core/auth/auth-service';
import { fieldRule } from '@framework/view-config/field-rule';
import type { ViewRules } from '@framework/view-config/view-rules';

/** Hands the general view's texts to the sign-in screens, the user menu and their dialogs. */
export function setSignInTexts(auth: AuthService, general: ViewRules): void {
  const label = (key: string) => general.getLabel(key) || '';
  const buttons = { labelCancel: label('cancelBtn'), labelOk: label('confirmBtn') };

  auth.setAuthOptions({
    labelLogin: label('loginBtn'),
    labelPassword: label('password'),
    labelUsername: label('username'),
    labelLogout: label('logout'),
    labelSuper: label('superUser'),
    labelUnSuper: label('unSuper'),
    labelChangePass: label('changePass'),
    labelNoAccess: label('noAccessMessage'),
    labelBack: label('backLabel'),
    labelAssessoria: label('assessoria'),
    labelAssessoriaExit: label('sairAssessoria'),
    labelProfile: label('perfil'),
  });
  auth.setChangePassOptions({
    ...buttons,
    formTitle: label('changePass'),
    labelOldPass: label('labelOldPass'),
    labelNewPass: label('labelNewPass'),
    labelCheckPass: label('labelCheckPass'),
    minLength: general.getMinLength('labelNewPass'),
    maxLength: general.getMaxLength('labelNewPass'),
    pattern: getPattern(general, 'labelNewPass') || '',
    patternMsg: general.getHelpText('labelNewPass') || '',
  });
  auth.setSuperOptions({
    ...buttons,
    formTitle: label('superUser'),
    labelUserAC: label('username'),
    displayAspectAC: label('superUserAC'),
  });
}

/** False for a key without a pattern, "" for a missing key. */
export function getPattern(general: ViewRules, key: string): string | false {
  const rule = fieldRule(general.controls, 'view', key);
  return rule ? rule.pattern || false : '';
}

import { signal, untracked } from '@angular/core';

/** Texts and routes of the sign-in screens and the user menu. */
export const defaultAuthOptions = () => ({
  labelLogin: 'Validar',
  labelPassword: 'Senha',
  labelUsername: 'Utilizador',
  labelLogout: 'Desconectar',
  labelSuper: 'Alterar Utilizador',
  labelUnSuper: 'Sair SU',
  labelChangePass: 'Alterar Senha',
  labelNoAccess: 'Não tem permissão para usar esta aplicação',
  labelBack: 'Voltar',
  labelAssessoria: 'Assessoria',
  labelAssessoriaExit: 'Sair Assessoria',
  labelProfile: 'Perfil',
  onLoginUrl: '/',
  onLogoutUrl: 'login',
  /** The product's web site. */
  link: '',
  /** If `true`, a guarded route shows the sign-in as a dialog, and opens after it. */
  memorizeLoginUrl: false,
});

export type AuthOptions = ReturnType<typeof defaultAuthOptions>;

/** Texts of the user pickers. In an aspect, #C# is the employee number and #N# the name. */
export const defaultSuperOptions = () => ({
  formTitle: 'Alterar Utilizador',
  labelUserAC: 'Utilizador',
  labelCancel: 'CANCELAR',
  labelOk: 'OK',
  timeInputAC: 500,
  maxResults: 10 as number | null | undefined,
  optionAspectAC: '#C# - #N#',
  displayAspectAC: '#C# - #N#',
});

export type SuperOptions = ReturnType<typeof defaultSuperOptions>;

/** Texts and rules of the change-password dialog. A rule that is unset does not apply. */
export interface ChangePassOptions {
  formTitle: string;
  labelOldPass: string;
  labelNewPass: string;
  labelCheckPass: string;
  minLength?: number | string | null;
  maxLength?: number | string | null;
  pattern?: string | null;
  patternMsg?: string | null;
  labelCancel: string;
  labelOk: string;
}

export const defaultChangePassOptions = (): ChangePassOptions => ({
  formTitle: 'Alterar Senha',
  labelOldPass: 'Senha antiga',
  labelNewPass: 'Senha nova',
  labelCheckPass: 'Confirmação senha nova',
  minLength: 5,
  maxLength: 30,
  pattern: '(?=.*\\d)(?=.*[a-z])(?=.*[A-Z]).*',
  patternMsg: 'Inclua uma maiúscula, uma minúscula e um algarismo',
  labelCancel: 'CANCELAR',
  labelOk: 'CONFIRMAR',
});

/** A signal whose record is changed in place. All readers of `get` are updated at each change. */
export function sharedRecord<T extends object>(first: T) {
  const record = signal(first, { equal: () => false });
  return {
    get: record.asReadonly(),
    replace: (next: T) => record.set(next),
    merge: (fields: Partial<T>) => record.set(Object.assign(untracked(record), fields)),
  };
}

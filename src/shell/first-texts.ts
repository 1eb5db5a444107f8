import type { FieldMap, ViewConfig } from '@framework/view-config/view-config';

const WORDS: Record<string, { pt: string; en: string }> = {
  loginBtn: { pt: 'Entrar', en: 'Sign in' },
  username: { pt: 'Utilizador', en: 'User' },
  password: { pt: 'Senha', en: 'Password' },
  logout: { pt: 'Terminar sessão', en: 'Sign out' },
  perfil: { pt: 'Perfil', en: 'Profile' },
  configuracoes: { pt: 'Configurações', en: 'Settings' },
  superUser: { pt: 'Alterar utilizador', en: 'Switch user' },
  unSuper: { pt: 'Voltar ao meu utilizador', en: 'Back to my user' },
  assessoria: { pt: 'Assessoria', en: 'Acting for others' },
  sairAssessoria: { pt: 'Sair da assessoria', en: 'Stop acting for others' },
  noAccessMessage: {
    pt: 'Não tem permissão para usar esta aplicação',
    en: 'You are not allowed to use this application',
  },
  backLabel: { pt: 'Voltar', en: 'Back' },
  cancelBtn: { pt: 'Cancelar', en: 'Cancel' },
  confirmBtn: { pt: 'Confirmar', en: 'Confirm' },
  changePass: { pt: 'Alterar senha', en: 'Change password' },
  labelOldPass: { pt: 'Senha antiga', en: 'Current password' },
  labelNewPass: { pt: 'Senha nova', en: 'New password' },
  labelCheckPass: { pt: 'Confirmação da senha nova', en: 'Repeat the new password' },
  superUserAC: { pt: '#C# - #N#', en: '#C# - #N#' },
};

const PASSWORD_HELP = {
  pt: 'Inclua uma maiúscula, uma minúscula e um algarismo',
  en: 'Include a capital letter, a small letter and a digit',
};

/** Built-in texts for the sign-in page and the user menu, until the general view can be read. */
export function firstTexts(language: string): ViewConfig {
  const code = language === 'en' ? 'en' : 'pt';
  const view: FieldMap = Object.fromEntries(
    Object.entries(WORDS).map(([key, words]) => [key, { label: words[code], visible: true }]),
  );
  Object.assign(view['labelNewPass'], {
    minLength: 5,
    maxLength: 30,
    pattern: '^(?=.*[0-9])(?=.*[a-z])(?=.*[A-Z]).*$',
    helpText: PASSWORD_HELP[code],
  });
  return { view, edit: {}, insert: {} };
}

/** The build-time settings that the framework reads. */
export interface ClientEnvironment {
  production: boolean;
  source: 'app' | 'web';
  appName: string;
  services: 'oracle' | 'node';
}

/** The run-time configuration. The file and the server may add any other key. */
export interface ConfigValues {
  server?: string;
  client?: string;
  instSigla?: string;
  mobile?: boolean;
  env?: ClientEnvironment;
  /** Missing until the organisation's configuration has loaded. */
  services?: ClientEnvironment['services'];
  api?: string;
  locale?: string;
  theme?: string;
  schema?: string;
  uiConfigs?: boolean;
  authzTimer?: number | string;
  usersACLimit?: number | string;
  colaboradorAutocompleteLimit?: number | string;
  dateFormat?: string;
  consoleLog?: boolean;
  primaryNav?: string;
  calendarDefaultMode?: string;
  calendarOldVersion?: boolean;
  uiNotifsUser?: boolean;
  internalServer?: string;
  internalApi?: string;
  xlsxApi?: string;
  docxApi?: string;
  [key: string]: unknown;
}

/** App name → its client UI configuration. */
export type AppConfigs = Record<string, ConfigValues | undefined>;

export interface ConfigLoadOptions {
  /** If it's empty, the page's path decides which file to load. */
  file: string;
  env: ClientEnvironment;
}

export interface ServerCheckReply {
  status: string;
  version: number;
  client: string;
}

/** The texts of the form for the server's address, and the URL that opens after a save. */
export const defaultConfigOptions = () => ({
  formTitle: 'Configurações',
  labelServer: 'https://rh.exemplo.pt/',
  labelSave: 'GRAVAR',
  onSaveUrl: '/',
  requiredServerMsg: 'Deve preencher um endereço web',
  invalidServerMsg: 'Servidor Inválido',
  updateServerMsg: 'A versão está desatualizada',
  updateServerSnack:
    'A versão está desatualizada, sendo incompatível com esta versão.\n\n      Solicite junto dos Recursos Humanos a atualização.',
});

export type ConfigOptions = ReturnType<typeof defaultConfigOptions>;

import { HttpClient, HttpContext, type HttpErrorResponse } from '@angular/common/http';
import { DOCUMENT, inject, Injectable, Injector, signal, untracked } from '@angular/core';
import {
  catchError,
  defer,
  firstValueFrom,
  map,
  Subject,
  switchMap,
  throwError,
  timeout,
  type Observable,
} from 'rxjs';
import { DeviceStorage } from '@device/device-storage';
import { askedEarly } from '../asked-early';
import { injectAskAgain } from '../http/ask-again';
import { WITHOUT_TOKEN } from '../http/without-token';
import { isRecord } from '../is-record';
import { MessageBar } from '../message-bar/message-bar';
import { shippedLocale } from './built-in-locales';
import {
  defaultConfigOptions,
  type AppConfigs,
  type ClientEnvironment,
  type ConfigLoadOptions,
  type ConfigOptions,
  type ConfigValues,
  type ServerCheckReply,
} from './config-values';
import { CurrentValues } from './current-values';
import { takeEarlyFile } from './early-file';
import type { ConfigEditorCalls } from './editor/config-editor-calls';
import { encodeOnce } from './encode-once';
import { logFailure, NoDocument } from './no-document';

const OLDEST_SERVER = 300;
/** The time limit of each request for the configuration, since the first screen waits for it. */
const PATIENCE_MS = 20_000;

/**
 * Keeps the run-time configuration. Its values are in a signal, so templates update by themselves.
 */
@Injectable({ providedIn: 'root' })
export class ConfigService {
  readonly #http = inject(HttpClient);
  readonly #storage = inject(DeviceStorage);
  readonly #bar = inject(MessageBar);
  readonly #injector = inject(Injector);
  readonly #location = inject(DOCUMENT).location;
  readonly #askAgain = injectAskAgain();

  readonly #current = inject(CurrentValues);
  readonly #values = this.#current.values;
  readonly #options = signal(defaultConfigOptions(), { equal: () => false });
  readonly #serverChange = new Subject<string>();
  readonly #localeChange = new Subject<string>();
  readonly #recovered = new Subject<void>();
  #configApps: string[] = [];
  #loadOptions?: ConfigLoadOptions;
  #hasFile = false;
  #retry?: Promise<boolean>;
  #endLoad!: () => void;

  /**
   * Emits the addresses from the configuration file, so that other requests can start early. The
   * server's own configuration, which loads later, may replace `api`.
   */
  readonly addressesInFile = new Subject<{ server: string; api?: string }>();
  /** Settles when the first load has ended, whatever its result. */
  readonly loadEnded = new Promise<void>((resolve) => (this.#endLoad = resolve));

  /** Runs at start-up. Resolves to whether the client's UI configuration loaded. Never rejects. */
  async loadConfig(options: ConfigLoadOptions): Promise<boolean> {
    this.#loadOptions = options;
    this.setConfigValue('env', options.env);
    const merged = await this.#load(options).catch(logFailure);
    this.#endLoad();
    return merged;
  }

  /** Loads the configuration if it isn't loaded yet. Resolves to `true` if it's loaded now. */
  async ensureLoaded(): Promise<boolean> {
    if (this.getConfigValue('services')) return true;
    if (!this.#loadOptions) return false;
    this.#retry ??= this.loadConfig(this.#loadOptions).then((merged) => {
      this.#retry = undefined;
      if (merged) this.#recovered.next();
      return merged;
    });
    return this.#retry;
  }

  /** Emits when `ensureLoaded` has loaded the configuration after an earlier failure. */
  configRecovered(): Observable<void> {
    return this.#recovered.asObservable();
  }

  /**
   * Emits the server's URL, or `undefined` if it can't be used. Errors if the request fails. If the
   * server can be used, this also sets `client` and `instSigla` to its organisation's code.
   */
  getServerStatus(typed: string): Observable<string | undefined> {
    // The URL may come from a QR code, where capitals take less space.
    const address = typed.trim().replace(/^https?:/i, (scheme) => scheme.toLowerCase());
    const server = withLastSlash(/^https?:/.test(address) ? address : `https://${address}`);
    return this.#askServer(server).pipe(
      timeout(PATIENCE_MS),
      catchError((failure: HttpErrorResponse) => throwError(() => failure.message)),
      map((reply) => (this.#acceptServer(reply) ? server : undefined)),
    );
  }

  /** Loads the client's UI configuration, and merges it into `base`. */
  loadConfigServer(base?: ConfigValues, env = this.getEnv()): Promise<boolean> {
    return this.#merge(base, env).catch(logFailure);
  }

  getConfig(): ConfigValues {
    return this.#values();
  }

  getConfigValue<K extends string>(key: K): ConfigValues[K] {
    return this.#values()[key];
  }

  setConfigValue<K extends string>(key: K, value: ConfigValues[K]): void {
    this.#values.update((values) => ({ ...values, [key]: value }));
    if (key === 'server') this.#serverChange.next(value as string);
    if (key === 'locale') this.#localeChange.next(value as string);
  }

  getConfigServerChange(): Observable<string> {
    return this.#serverChange.asObservable();
  }

  getConfigLocaleChange(): Observable<string> {
    return this.#localeChange.asObservable();
  }

  isAppMobile(): boolean {
    return !!this.getConfigValue('mobile');
  }

  /** Available as soon as `loadConfig` was called. */
  getEnv(): ClientEnvironment {
    return this.getConfigValue('env') as ClientEnvironment;
  }

  /**
   * Our own flag, not Angular's. If `true`, the client ignores the server's overrides, shows menu
   * and view entries whatever the user's rights, and sends no error reports.
   */
  isDevelopmentMode(): boolean {
    return !this.getConfigValue('env')?.production;
  }

  /** `locale` in lower case, "pt" when there is none. */
  getLanguage(): string {
    return this.#current.language();
  }

  /** The path of a REST call, for `HttpApiService`. On an "oracle" server it begins with `api`. */
  restPath(path: string): string {
    const { services, api } = this.getConfig();
    return services === 'node' ? path : (api ?? '') + path;
  }

  getConfigOptions(): ConfigOptions {
    return this.#options();
  }

  getConfigOptionsVal<K extends keyof ConfigOptions>(key: K): ConfigOptions[K] {
    return this.#options()[key];
  }

  setConfigOptions(options: Partial<ConfigOptions>): void {
    this.#options.set(Object.assign(untracked(this.#options), options));
  }

  /** The organisation's code: the first segment of the page's path. "" in the phone app. */
  getClientLocation(): string {
    return this.isAppMobile() ? '' : (this.#location.pathname.split('/')[1] ?? '').toLowerCase();
  }

  /** "config.json" becomes "config_acme.json" below /acme/. */
  getClientFileName(file: string): string {
    const location = this.getClientLocation();
    return location ? file.replace(/(\.[^.]*)?$/, (ending) => `_${location}${ending}`) : file;
  }

  isMultiClient(): boolean {
    return !!this.getClientLocation();
  }

  getClientCompanyLogo(): string {
    const { api, server, client } = this.getConfig();
    const source = this.isAppMobile() ? 'app' : 'web';
    return `${api || server}ui/${client}/${source}/config/app/${this.getEnv().appName}/logo`;
  }

  /** Rejects with a `NoDocument` if the file or a reply of the server can't be used. */
  async #load({ file, env }: ConfigLoadOptions): Promise<boolean> {
    const name = file || this.getClientFileName('config.json');
    const address = new URL(name, this.#location.href).href;
    let content: unknown;
    try {
      const reading = defer(() => takeEarlyFile(name) ?? this.#http.get(name));
      // The phone app usually has no such file, so don't retry there.
      content = await this.#read(address, reading, env.source === 'web');
    } catch (failure) {
      if (env.source === 'web') {
        if (failure instanceof NoDocument && failure.isUnreadable) {
          this.#tell({
            pt: `O ficheiro ${name} não está em JSON válido`,
            en: `The file ${name} is not valid JSON`,
          });
        }
        throw failure;
      }
      // If an earlier load has read the file, this phone app does have one, and it's only
      // unreachable now. So don't use the server that is stored on the device instead.
      if (this.#hasFile) throw failure;
      const stored = await this.#storage.get('server');
      const server = stored && withLastSlash(stored);
      this.#replace({ server, mobile: true, client: '', env });
      if (!server) return false;
      await this.#check(server);
      return this.#merge(undefined, env);
    }

    this.#hasFile = true;
    if (!isRecord(content) || !content['server'] || typeof content['server'] !== 'string') {
      this.#tell({
        pt: `Configuração de servidor em falta no ${name}`,
        en: `No server is configured in ${name}`,
      });
      throw new NoDocument(address, content);
    }
    const server = withLastSlash(content['server']);
    const check = askedEarly(this.#check(server));
    // The server check also gives the organisation's code. If the page's path contains that code,
    // the next request doesn't have to wait for the check.
    const knowsClient = env.source === 'web' && this.isMultiClient();
    const api = String(content['api']);
    const isWhole = knowsClient && api.startsWith('http');
    this.addressesInFile.next({ server, api: isWhole ? withLastSlash(api) : undefined });
    if (!knowsClient) await check;
    return this.#merge({ ...content, server }, env, check);
  }

  /** If `check` is given, the server's reply isn't used before that has passed. */
  async #merge(base: ConfigValues | undefined, env: ClientEnvironment, check?: Promise<void>) {
    const mobile = env.source !== 'web';
    const client = (!mobile && this.getClientLocation()) || (this.getConfigValue('client') ?? '');
    const [code, app] = [client, env.appName].map(encodeOnce);
    const [path, listKey] =
      env.services === 'oracle'
        ? [`fw_ui_json.get_ui_config_json?pv_app_name=${app}&pv_client=${code}`, 'mensagem']
        : [`ui/${code}/${env.source}/json/app/${app}`, 'message'];

    const { server } = base ?? this.getConfig();
    const address = server + path;
    const reading = askedEarly(this.#read(address, this.#http.get(address)));
    await check;
    const reply = await reading;
    // The user may have saved another server meanwhile, which must not get this one's addresses.
    if (server !== (base ?? this.getConfig()).server) return false;
    const list = isRecord(reply) && Number(reply['status']) > 0 ? reply[listKey] : undefined;
    if (!Array.isArray(list) || !isRecord(list[0])) {
      this.#tell({
        pt: `Configuração do cliente ${client} em falta`,
        en: `The configuration of client ${client} is missing`,
      });
      throw new NoDocument(address, reply);
    }
    const { services } = env;
    this.#replace({ ...(base ?? this.getConfig()), ...list[0], services, mobile, client, env });
    return true;
  }

  #read(address: string, request: Observable<unknown>, asksAgain = true): Promise<unknown> {
    const reading = asksAgain ? request.pipe(this.#askAgain()) : request;
    return firstValueFrom(reading.pipe(timeout(PATIENCE_MS))).catch((failure: unknown) => {
      throw new NoDocument(address, failure);
    });
  }

  #tell(text: { pt: string; en: string }): void {
    this.#bar.showText(this.getLanguage() === 'en' ? text.en : text.pt);
  }

  async #check(server: string): Promise<void> {
    const address = `${this.#normalise(server)}check_kel_server`;
    const reply = await this.#read(address, this.#askServer(server));
    if (!this.#acceptServer(reply as ServerCheckReply | null)) throw new NoDocument(address, reply);
  }

  #askServer(address: string): Observable<ServerCheckReply | null> {
    const server = this.#normalise(address);
    const isOurs = server === this.#normalise(this.getConfigValue('server') ?? '');
    const context = new HttpContext().set(WITHOUT_TOKEN, !isOurs);
    return this.#http.get<ServerCheckReply | null>(`${server}check_kel_server`, { context });
  }

  #acceptServer(reply: ServerCheckReply | null): boolean {
    if (reply?.status !== 'OK') return false;
    if (!(reply.version >= OLDEST_SERVER)) {
      if (!this.isAppMobile()) {
        this.#tell({
          pt: `Versão do servidor precisa de ser actualizada para a ${OLDEST_SERVER} ou maior`,
          en: `The server must be updated to version ${OLDEST_SERVER} or later`,
        });
      }
      return false;
    }
    if (typeof reply.client !== 'string') return false;
    this.setConfigValue('client', reply.client.toLowerCase());
    this.setConfigValue('instSigla', reply.client);
    return true;
  }

  #normalise(address: string): string {
    const server = withLastSlash(address.trim());
    return server.startsWith('http') ? server : `${this.#location.origin}/${server}`;
  }

  #replace({ ...values }: ConfigValues): void {
    if (values.locale) values.locale = shippedLocale(values.locale) ?? 'pt';
    if (values.api) values.api = withLastSlash(values.api);
    this.#values.set(values);
    if (!this.isDevelopmentMode() && !values.consoleLog) console.log = () => {};
  }

  // Public API: organisations' own screens use these.

  getConfigApps(): string[] {
    return this.#configApps;
  }

  setConfigApps(apps: string[]): void {
    this.#configApps = apps;
  }

  /** Emits every app's configuration, or a text that says why there is none. */
  getAllConfigJson(): Observable<AppConfigs | string> {
    return this.#edit((calls) => calls.getAllConfigJson());
  }

  createConfigJson(app: string) {
    return this.#edit((calls) => calls.createConfigJson(app));
  }

  /** Uploads `companyLogo` too, if it's a file. Emits `undefined` if the values weren't saved. */
  setConfigJson(app: string, values: ConfigValues) {
    return this.#edit((calls) => calls.setConfigJson(app, values));
  }

  setLogo(app: string, api?: string, file?: File) {
    return this.#edit((calls) => calls.setLogo(app, api, file));
  }

  syncConfigJson(app: string, api?: string) {
    return this.#edit((calls) => calls.syncConfigJson(app, api));
  }

  #edit<T>(call: (calls: ConfigEditorCalls) => Observable<T>): Observable<T> {
    return defer(() => import('./editor/config-editor-calls')).pipe(
      switchMap((file) => call(this.#injector.get(file.ConfigEditorCalls))),
    );
  }
}

function withLastSlash(address: string): string {
  return address.endsWith('/') ? address : `${address}/`;
}

import { inject, Injectable } from '@angular/core';
import { firstValueFrom } from 'rxjs';
import { AuthzService } from '@core/authz/authz-service';
import { ConfigService } from '@core/config/config-service';
import { withHourStamp } from '@core/hour-stamp';
import { tellUnreadable, type ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { isRecord } from '@core/is-record';
import { isWorthRetrying } from '@core/lost-read';
import { nameMaps } from './field-rule';
import type { ValidatorMessage } from './validation/validator-message';
import {
  addCommonEntries,
  allEntries,
  applyOverrides,
  guardOf,
  hideDenied,
  isView,
  toViewConfig,
} from './merge-view';
import { shippedFileAddress } from './shipped-file-address';
import type { ViewConfig, ViewConfigRegistration } from './view-config';
import {
  APP_VIEW_CONFIG,
  buildRegistry,
  type ViewConfigEntry,
  type ViewConfigRegistry,
} from './view-registry';

interface ViewRequest {
  names?: readonly string[] | null;
  values?: readonly unknown[] | null;
  withoutGeneral: boolean;
}

/**
 * Puts a screen's configuration together: its shipped file, the texts that all screens share and
 * the organisation's overrides, less what the user has no right to.
 */
@Injectable({ providedIn: 'root' })
export class KelNgViewConfigService {
  readonly #http = inject(HttpApiService);
  readonly #config = inject(ConfigService);
  readonly #authz = inject(AuthzService);
  #views = inject(APP_VIEW_CONFIG, { optional: true })?.flat() ?? [];
  readonly #latestLoads = new WeakMap<ViewConfigEntry, Promise<ViewConfig | undefined>>();

  #registry = buildRegistry(this.#views);
  #generalFile?: Promise<unknown>;
  /** The general view's file as last read in each language. */
  readonly #formerGeneral = new Map<string, unknown>();
  #appName = '';
  #validatorsPath = '';

  /**
   * Loads a view. Each load refills and returns the same object. It never rejects, but returns
   * `undefined` for an unknown view, or if a part could not be read and there is no earlier
   * version. `names` and `values` are only sent to an "oracle" server.
   */
  async loadInterface(
    viewName: string,
    names?: readonly string[] | null,
    values?: readonly unknown[] | null,
    withoutGeneral = false,
  ): Promise<ViewConfig | undefined> {
    const entry = this.#registry.get(viewName);
    if (!entry) {
      console.warn(
        `Asking for viewName ${viewName} but it does not exist! ` +
          'Add its id and its file to src/shell/view-files.ts, or hand them to `provideViews`.',
      );
      return undefined;
    }
    const laterLoad = () => {
      const latest = this.#latestLoads.get(entry);
      return latest === load ? undefined : latest;
    };
    const load: Promise<ViewConfig | undefined> = this.#load(
      entry,
      { names, values, withoutGeneral },
      laterLoad,
    );
    this.#latestLoads.set(entry, load);
    return load;
  }

  /** `isWhole` is false if the shipped file or the organisation's own texts could not be read. */
  async readValidationMessages(): Promise<{ messages: ValidatorMessage[]; isWhole: boolean }> {
    const address = shippedFileAddress(this.#validatorsPath, this.#config.getLanguage());
    const [files, overrides] = await Promise.all([this.#read(address), this.#readOwnMessages()]);
    const file = files?.[0];
    const list = isRecord(file) ? Object.values(file)[0] : undefined;
    const messages: ValidatorMessage[] = Array.isArray(list) ? list : [];
    for (const override of overrides?.filter(isRecord) ?? []) {
      const twin = messages.find(
        ({ type, pattern }) => type === override['type'] && pattern === override['pattern'],
      );
      if (twin) Object.assign(twin, override);
    }
    // The read has succeeded if the file has a list of messages, or doesn't exist. Any other reply
    // isn't the file, but for example a gateway's error.
    const isRead = Array.isArray(list) || files?.length === 0;
    return { messages, isWhole: isRead && !!overrides };
  }

  setValidatorsPath(path: string): void {
    this.#validatorsPath = path;
  }

  /** Sets the name of the general view. */
  setAppName(appName: string): void {
    this.#appName = appName;
  }

  getAppName(): string {
    return this.#appName;
  }

  /** The general view as it was last read, without a request. */
  getGeneralView(): ViewConfig | undefined {
    const { view, ...maps } = this.#registry.get(this.#appName)?.viewResponse ?? {};
    return view && Object.keys(view).length ? ({ view, ...maps } as ViewConfig) : undefined;
  }

  /**
   * Adds views that weren't needed at start-up. If a name is registered already, the old view
   * stays.
   */
  addViews(views: readonly ViewConfigRegistration[]): void {
    this.#views = [...new Set([...views, ...this.#views])];
    this.#registry = new Map([...buildRegistry(views), ...this.#registry]);
  }

  /** Forgets every loaded view. Loads that are still running only fill the old objects. */
  reset(): void {
    this.#generalFile = undefined;
    this.#registry = buildRegistry(this.#views);
  }

  getViewConfigsMap(): ViewConfigRegistry {
    return this.#registry;
  }

  /**
   * Builds the new maps apart from the old ones, so that no screen briefly shows a field that the
   * user has no right to see.
   */
  async #load(
    entry: ViewConfigEntry,
    request: ViewRequest,
    laterLoad: () => Promise<ViewConfig | undefined> | undefined,
  ): Promise<ViewConfig | undefined> {
    const readsGeneral = !this.#generalFile && entry.viewName === this.#appName;
    const generalFile = this.#getGeneralFile();
    const [general, file, overrides] = await Promise.all([
      generalFile,
      readsGeneral ? generalFile.then((file) => structuredClone(file)) : this.#readFile(entry),
      this.#readOverrides(entry.viewName, request),
    ]);

    const former = entry.viewResponse.view && entry.viewResponse;
    const lacksShared = !general && !request.withoutGeneral && this.#registry.has(this.#appName);
    // Without the organisation's rules a field could wrongly show, so the view counts as not
    // loaded. Only the general view can do without them: it would just lack the organisation's
    // texts.
    const lacksRules = !overrides && entry.viewName !== this.#appName;
    if (!laterLoad() && !former && (!file || lacksShared || lacksRules)) return undefined;
    const config = toViewConfig((overrides && file) ?? former ?? file);
    if (!laterLoad()) {
      entry.isWhole = !!overrides;
      if (!request.withoutGeneral) addCommonEntries(config, toViewConfig(general));
      applyOverrides(config, toViewConfig(overrides?.[0]));
      await this.#applyRights(config);
      nameMaps(config, entry.viewName);
    }
    return laterLoad() ?? Object.assign(entry.viewResponse, config);
  }

  #getGeneralFile(): Promise<unknown> {
    if (this.#generalFile) return this.#generalFile;
    const entry = this.#registry.get(this.#appName);
    if (!entry) {
      console.log(`Asking for appName ${this.#appName} but it does not exist!`);
      return Promise.resolve(undefined);
    }
    const language = this.#config.getLanguage();
    const reading = this.#readFile(entry).then((file) => {
      if (file) this.#formerGeneral.set(language, structuredClone(file));
      // One lost request must not leave all later screens without their shared texts.
      else if (this.#generalFile === reading) this.#generalFile = undefined;
      return file ?? structuredClone(this.#formerGeneral.get(language));
    });
    return (this.#generalFile = reading);
  }

  async #readFile(entry: ViewConfigEntry): Promise<unknown> {
    const address = shippedFileAddress(entry.getPath(), this.#config.getLanguage());
    const path = this.#config.isAppMobile() ? address : withHourStamp(address);
    const file = (await this.#read(path))?.[0];
    // A gateway may send a document of its own, which is no view.
    return isRecord(file) && isView(file) ? file : undefined;
  }

  async #readOverrides(viewName: string, { names, values, withoutGeneral }: ViewRequest) {
    if (!this.#hasOverrides()) return [];
    const general = viewName === this.#appName ? 'Y' : 'N';
    return this.#isNode()
      ? this.#readOwn(`fw/{client}/{source}/{lang}/uiSpecs/${encodeURIComponent(viewName)}`, {
          general,
        })
      : this.#readOwn('fw_ui_json.get_specs_json', {
          ...this.#languageAndInstitution(),
          pv_form_group: viewName,
          ...(names?.length ? { parr_names: names, parr_values: values ?? [] } : {}),
          pv_app_name: withoutGeneral ? '' : this.#appName,
          pv_geral: general,
        });
  }

  async #readOwnMessages() {
    if (!this.#hasOverrides()) return [];
    return this.#isNode()
      ? this.#readOwn('fw/{client}/{source}/{lang}/validators')
      : this.#readOwn('fw_ui_json.get_validators_json', this.#languageAndInstitution());
  }

  async #applyRights(config: ViewConfig): Promise<void> {
    if (this.#config.isDevelopmentMode()) {
      for (const rule of allEntries(config)) rule.visible = true;
    } else if (this.#config.getConfigValue('uiConfigs')) {
      const codes = allEntries(config).flatMap((rule) => (rule.visible && guardOf(rule)) || []);
      // Runs even without any rights to check: it also locks invisible entries, which an edit form
      // would otherwise show.
      hideDenied(config, codes.length ? await firstValueFrom(this.#authz.getAuthz(codes)) : {});
    }
  }

  async #read(path: string): Promise<unknown[] | undefined> {
    return answerIn(await firstValueFrom(this.#http.read(path, {}, { heavy: false })));
  }

  /**
   * Reads the organisation's overrides of a view or of the validation messages. If a gateway sends
   * a document of its own instead, the read has failed.
   */
  async #readOwn(path: string, params?: object): Promise<unknown[] | undefined> {
    const reply = await firstValueFrom(this.#http.read(path, params, { heavy: false }));
    const [first] = reply.message;
    const isForeign = reply.withoutEnvelope === 'single' && !(isRecord(first) && isView(first));
    if (!isForeign) return answerIn(reply);
    tellUnreadable(reply);
    return undefined;
  }

  #hasOverrides(): boolean {
    const { uiConfigs, instSigla } = this.#config.getConfig();
    return !this.#config.isDevelopmentMode() && !!uiConfigs && !!instSigla;
  }

  #isNode(): boolean {
    return this.#config.getConfigValue('services') === 'node';
  }

  #languageAndInstitution() {
    return {
      pv_lang: this.#config.getLanguage().toUpperCase(),
      pv_inst_sigla: this.#config.getConfigValue('instSigla')?.toUpperCase(),
    };
  }

  // Public API: organisations' own screens use these.

  /** The shipped messages, in the organisation's words where it has its own. */
  async getValidationMessages(): Promise<ValidatorMessage[]> {
    return (await this.readValidationMessages()).messages;
  }
}

/**
 * The reply's list: empty if the server refused the request, `undefined` if there was no usable
 * reply.
 */
function answerIn(reply: ApiResponse): unknown[] | undefined {
  if (reply.status > 0) return reply.message;
  return isWorthRetrying(reply) ? undefined : [];
}

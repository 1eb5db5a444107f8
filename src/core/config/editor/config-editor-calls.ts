import { inject, Injectable } from '@angular/core';
import { forkJoin, map, of, type Observable } from 'rxjs';
import { flattenMessage } from '../../http/flatten-message';
import { HttpApiService } from '../../http/http-api-service';
import { injectSaveText, toSaveResult } from '../../http/save-result';
import { isRecord } from '../../is-record';
import { tellsLostSession } from '../../lost-session';
import { MessageBar } from '../../message-bar/message-bar';
import type { AppConfigs, ConfigValues } from '../config-values';
import { CurrentValues } from '../current-values';
import { encodeOnce } from '../encode-once';
import { ownTexts } from '../own-texts';

// Public API: organisations' own screens use these.

/** A reply, cut down to what the editor reads. */
export interface EditorReply {
  accepted: boolean;
  first: unknown;
  /** The server's message, after a warning if the reply doesn't confirm the change. */
  text: string;
}

/** The configuration editor's server calls. `ConfigService` loads this file when it's needed. */
@Injectable({ providedIn: 'root' })
export class ConfigEditorCalls {
  readonly #http = inject(HttpApiService);
  readonly #config = inject(CurrentValues).values;
  readonly #bar = inject(MessageBar);
  readonly #wording = injectSaveText();
  readonly #texts = ownTexts({
    pt: {
      created: 'Configuração gerada com sucesso',
      saved: 'Formulário submetido com sucesso.',
      logoSaved: 'Logo submetido com sucesso',
      synced: 'Sincronizado com sucesso',
      needsApi: 'É necessário ter API para fazer alterações',
    },
    en: {
      created: 'The configuration was created',
      saved: 'The form was submitted.',
      logoSaved: 'The logo was submitted',
      synced: 'Synchronised',
      needsApi: 'An API is needed to make changes',
    },
  });

  getAllConfigJson(): Observable<AppConfigs | string> {
    const base = this.#base();
    const offline = base ? 'API Offline' : 'Server Offline';
    const address = base ? `${base}json` : this.#procedure('get_all_ui_config_json?');
    return this.#http.read(address, {}, { quiet: true, heavy: true }).pipe(
      map(({ message: [first], httpStatus, withoutEnvelope }) => {
        if (httpStatus !== undefined) return offline;
        return isRecord(first) && !withoutEnvelope ? (first as AppConfigs) : flattenMessage(first);
      }),
    );
  }

  createConfigJson(app: string): Observable<ConfigValues | undefined> {
    const base = this.#base();
    const call = base
      ? this.#send('post', `${base}app/${encodeOnce(app)}`, {})
      : this.#send('get', this.#procedure(`set_ui_config_json?pv_app_name=${encodeOnce(app)}&`));
    return call.pipe(map((reply) => this.#tell(reply, this.#texts().created)));
  }

  setConfigJson(app: string, { companyLogo, ...values }: ConfigValues): Observable<unknown> {
    const logo = companyLogo instanceof File ? companyLogo : undefined;
    return this.#withApi(app, values.api, (address) =>
      forkJoin([this.#send('put', address, values), this.setLogo(app, values.api, logo)]).pipe(
        map(([saved, logoSaved]) => {
          const texts = [textOf(saved, this.#texts().saved)];
          if (logoSaved) texts.push(textOf(logoSaved, this.#texts().logoSaved));
          this.#show([...new Set(texts)].join('\n '));
          // A server may accept without any content, which must not look like a refusal.
          return saved.accepted ? saved.first || true : undefined;
        }),
      ),
    );
  }

  setLogo(app: string, api?: string, file?: File): Observable<EditorReply | undefined> {
    if (!file) return of(undefined);
    const form = new FormData();
    form.append('file', file, file.name);
    return this.#withApi(app, api, (address) => this.#send('put', `${address}/logo`, form));
  }

  syncConfigJson(app: string, api?: string): Observable<ConfigValues | undefined> {
    return this.#withApi(app, api, (address) =>
      this.#send('put', `${address}/sync`, {}).pipe(
        map((reply) => this.#tell(reply, this.#texts().synced)),
      ),
    );
  }

  /** The beginning of the REST URLs. `undefined` on an "oracle" server without `api`. */
  #base(otherApi?: string): string | undefined {
    const { services, server, api, client = '', env } = this.#config();
    const root = services === 'oracle' ? api || otherApi : server;
    return root && `${root}ui/${encodeOnce(client)}/${env?.source}/config/`;
  }

  #procedure(start: string): string {
    const { server, client = '' } = this.#config();
    return `${server}fw_ui_json.${start}pv_client=${encodeOnce(client)}`;
  }

  #withApi<T>(app: string, api: string | undefined, call: (address: string) => Observable<T>) {
    const base = this.#base(api);
    if (base) return call(`${base}app/${encodeOnce(app)}`);
    this.#show(this.#texts().needsApi);
    return of(undefined);
  }

  #send(method: 'get' | 'post' | 'put', address: string, body: object = {}) {
    return this.#http[method](address, body, { write: true, quiet: true }).pipe(
      map((reply): EditorReply => {
        const [first] = reply.message;
        // A server may also accept with `{ status: 1 }` alone, without a list of results.
        const result = toSaveResult(reply.withoutEnvelope ? first : reply);
        const accepted = result.status > 0;
        return {
          accepted,
          first: reply.withoutEnvelope ? undefined : first,
          text: this.#wording(result),
        };
      }),
    );
  }

  #tell(reply: EditorReply, success: string): ConfigValues | undefined {
    this.#show(textOf(reply, success));
    return reply.accepted && isRecord(reply.first) ? reply.first : undefined;
  }

  #show(text: string): void {
    if (text.trim() && !tellsLostSession(text)) this.#bar.showText(text);
  }
}

function textOf({ accepted, text }: EditorReply, success: string): string {
  return accepted ? success : text;
}

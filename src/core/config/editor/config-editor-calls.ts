import { HttpClient } from '@angular/common/http';
import { inject, Injectable } from '@angular/core';
import { timeout, catchError, forkJoin, map, of, type Observable } from 'rxjs';
import { flattenMessage } from '../../http/flatten-message';
import { isRecord } from '../../is-record';
import { MessageBar } from '../../message-bar/message-bar';
import type { AppConfigs, ConfigValues } from '../config-values';
import { CurrentValues } from '../current-values';
import { encodeOnce } from '../encode-once';
import { ownTexts } from '../own-texts';
import { LONG_LIMIT_MS } from '../../http/time-limit';

/** An envelope, cut down to what the editor reads. */
export interface EditorReply {
  accepted: boolean;
  first: unknown;
}

/** The configuration editor's server calls. `ConfigService` offers them, and loads this on demand. */
@Injectable({ providedIn: 'root' })
export class ConfigEditorCalls {
  readonly #http = inject(HttpClient);
  readonly #config = inject(CurrentValues).values;
  readonly #bar = inject(MessageBar);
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
    return this.#send('GET', address).pipe(
      map(({ first }) => (isRecord(first) ? (first as AppConfigs) : flattenMessage(first))),
      catchError(() => of(offline)),
    );
  }

  createConfigJson(app: string): Observable<ConfigValues | undefined> {
    const base = this.#base();
    const call = base
      ? this.#send('POST', `${base}app/${encodeOnce(app)}`, {})
      : this.#send('GET', this.#procedure(`set_ui_config_json?pv_app_name=${encodeOnce(app)}&`));
    return call.pipe(map((reply) => this.#tell(reply, this.#texts().created)));
  }

  setConfigJson(app: string, { companyLogo, ...values }: ConfigValues): Observable<unknown> {
    const logo = companyLogo instanceof File ? companyLogo : undefined;
    return this.#withApi(app, values.api, (address) =>
      forkJoin([this.#send('PUT', address, values), this.setLogo(app, values.api, logo)]).pipe(
        map(([saved, logoSaved]) => {
          const texts = [textOf(saved, this.#texts().saved)];
          if (logoSaved) texts.push(textOf(logoSaved, this.#texts().logoSaved));
          this.#show(texts.join('\n '));
          // A server may accept without a word, which must not read as a refusal.
          return saved.accepted ? saved.first || true : undefined;
        }),
      ),
    );
  }

  setLogo(app: string, api?: string, file?: File): Observable<EditorReply | undefined> {
    if (!file) return of(undefined);
    const form = new FormData();
    form.append('file', file, file.name);
    return this.#withApi(app, api, (address) => this.#send('PUT', `${address}/logo`, form));
  }

  syncConfigJson(app: string, api?: string): Observable<ConfigValues | undefined> {
    return this.#withApi(app, api, (address) =>
      this.#send('PUT', `${address}/sync`, {}).pipe(
        map((reply) => this.#tell(reply, this.#texts().synced)),
      ),
    );
  }

  /** The start of the REST addresses; nothing for "oracle" without an API. */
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

  #send(method: string, address: string, body?: unknown): Observable<EditorReply> {
    return this.#http.request<Record<string, unknown> | null>(method, address, { body }).pipe(
      timeout(LONG_LIMIT_MS),
      map((reply) => ({
        accepted: Number(reply?.['status']) > 0,
        first: [reply?.['message'] ?? reply?.['mensagem']].flat()[0],
      })),
    );
  }

  #tell(reply: EditorReply, success: string): ConfigValues | undefined {
    this.#show(textOf(reply, success));
    return reply.accepted && isRecord(reply.first) ? reply.first : undefined;
  }

  #show(text: string): void {
    if (text.trim()) this.#bar.showText(text);
  }
}

function textOf({ accepted, first }: EditorReply, success: string): string {
  return accepted ? success : flattenMessage(first);
}

import { HttpClient } from '@angular/common/http';
import { inject, Injectable, signal } from '@angular/core';
import { timeout, catchError, firstValueFrom, of } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { ConfigService } from '@core/config/config-service';
import { DEPLOYMENT } from '@core/config/deployment';
import type { ApiResponse } from '@core/http/api-response';
import { HttpApiService } from '@core/http/http-api-service';
import { isRecord } from '@core/is-record';
import { SHORT_LIMIT_MS } from '@core/http/time-limit';
import { ASSISTANT, ChatbotConversation, USER, type ChatbotMessage } from './chatbot-conversation';
import { exampleMessages } from './example-messages';

const OFFLINE = -1;

/** The conversation with the HR server's assistant. Each user begins a new one. */
@Injectable({ providedIn: 'root' })
export class ChatbotService {
  readonly #http = inject(HttpClient);
  readonly #api = inject(HttpApiService);
  readonly #config = inject(ConfigService);
  readonly #auth = inject(AuthService);
  readonly #productSite = inject(DEPLOYMENT).productSite;

  readonly #conversation = signal(offlineConversation());
  readonly #typing = signal(false);

  init(): void {
    this.#auth.getAuthUserChange().subscribe(({ userId }) => {
      this.setTyping(false);
      if (userId >= 0) void this.getStatus();
      else this.#conversation.set(offlineConversation());
    });
  }

  /** Starts a conversation. Its status is "in maintenance" until the server replies. */
  async getStatus(): Promise<void> {
    const conversation = new ChatbotConversation();
    this.#conversation.set(conversation);
    conversation.mensagensSubj.subscribe((messages) => this.#answer(conversation, messages.at(-1)));

    const address = this.#address('estado');
    const reply =
      address &&
      (await firstValueFrom(
        this.#http.get<Partial<ApiResponse> | null>(address).pipe(
          timeout(SHORT_LIMIT_MS),
          catchError(() => of(null)),
        ),
      ));
    if (!reply) return conversation.status.set(OFFLINE);

    conversation.id = reply.id ?? '';
    conversation.status.set(Number(reply.status ?? OFFLINE));
    conversation.append(conversation.status() > 0 ? fromAssistant(reply.message) : []);
  }

  getResponse(text: string): void {
    const conversation = this.getConversa();
    const body = { mensagem: encodeURIComponent(text), userId: this.#auth.getAuthUser().userId };
    this.#api
      .post(this.#address(`resposta/${conversation.id}`), body, { write: 'unseen' })
      .subscribe((reply) => {
        const messages = reply.status >= 0 ? fromAssistant(reply.message) : [];
        if (!messages.length) return this.setTyping(false);
        this.#say(conversation, messages, messages.some(({ lists }) => lists) ? 2000 : 1000);
      });
  }

  getConversa(): ChatbotConversation {
    return this.#conversation();
  }

  getTyping(): boolean {
    return this.#typing();
  }

  setTyping(typing: boolean): void {
    this.#typing.set(typing);
  }

  /** Returns "" if no `api` is configured. */
  #address(path: string): string {
    const api = this.#config.getConfigValue('api');
    return api ? this.#api.handleUrlParams(`${api}chatbot/{client}/{lang}/${path}`) : '';
  }

  #answer(conversation: ChatbotConversation, last: ChatbotMessage | undefined): void {
    if (last?.owner !== USER) return;
    const text = last.text ?? '';
    if (text.toLowerCase().includes('!examples')) {
      this.#say(conversation, fromAssistant(exampleMessages(this.#productSite)), 2000);
    } else if (text.startsWith('!')) {
      this.#say(conversation, fromAssistant([{ text: 'Commands:', hint: '!examples' }]), 1000);
    } else {
      this.getResponse(text);
    }
  }

  /** Adds the messages after a pause in milliseconds, during which the assistant seems to type. */
  #say(conversation: ChatbotConversation, messages: ChatbotMessage[], pause: number): void {
    setTimeout(() => {
      this.setTyping(false);
      conversation.append(messages);
    }, pause);
  }
}

function offlineConversation(): ChatbotConversation {
  const conversation = new ChatbotConversation();
  conversation.status.set(OFFLINE);
  return conversation;
}

/** Leaves out a warning's plain texts, which the message bar has shown already. */
function fromAssistant(list: unknown): ChatbotMessage[] {
  const records = Array.isArray(list) ? list.filter(isRecord) : [];
  return records.map((message) => ({ ...message, owner: ASSISTANT }));
}

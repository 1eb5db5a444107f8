import { signal } from '@angular/core';
import { Subject } from 'rxjs';

export const ASSISTANT = 1;
export const USER = 2;

export interface ChatbotRoute {
  url?: string;
  label?: string;
}

export interface ChatbotItem {
  title?: string;
  text?: string;
  image?: string;
  route?: ChatbotRoute;
  link?: string;
}

export interface ChatbotList {
  title?: string;
  text?: string;
  actions?: string[];
  route?: ChatbotRoute;
  items?: ChatbotItem[];
  /** Whether to show the items as a carousel of cards. */
  itemsSlide?: boolean;
}

export interface ChatbotMessage {
  owner?: typeof ASSISTANT | typeof USER;
  text?: string;
  hint?: string;
  route?: ChatbotRoute;
  /** Quick replies. */
  actions?: string[];
  lists?: ChatbotList[];
}

export class ChatbotConversation {
  id: string | number = '';
  /** Above 0 online, 0 in maintenance, below 0 offline. */
  readonly status = signal(0);
  readonly mensagens = signal<ChatbotMessage[]>([]);
  /** Emits the whole list after each change. */
  readonly mensagensSubj = new Subject<ChatbotMessage[]>();

  append(messages: ChatbotMessage[]): void {
    this.mensagens.update((earlier) => [...earlier, ...messages]);
    this.mensagensSubj.next(this.mensagens());
  }
}

import { NgTemplateOutlet } from '@angular/common';
import {
  afterRenderEffect,
  Component,
  DOCUMENT,
  effect,
  ElementRef,
  inject,
  input,
  output,
  viewChild,
} from '@angular/core';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { MatButton, MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatInputModule } from '@angular/material/input';
import { Router } from '@angular/router';
import { ownTexts } from '@core/config/own-texts';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { TourStep } from '@core/tour/tour-step';
import { ViewBase } from '@framework/screens/bases/view-base';
import { USER } from './chatbot-conversation';
import { ChatbotService } from './chatbot-service';
import { KelCarousel } from './carousel';

@Component({
  selector: 'kel-ng-ui-chatbot',
  imports: [
    KelCarousel,
    KelNgUiPreloader,
    MatButton,
    MatIcon,
    MatIconButton,
    MatInputModule,
    NgTemplateOutlet,
    ReactiveFormsModule,
    TourStep,
  ],
  host: { '[style.width.px]': 'width()' },
  templateUrl: './chatbot.html',
  styleUrl: './chatbot.scss',
})
export class KelNgUiChatbot extends ViewBase {
  readonly showClose = input(true);
  readonly width = input(350);
  readonly containerClose = output<boolean>();
  readonly containerOpen = output<boolean>();

  readonly #router = inject(Router);
  readonly #document = inject(DOCUMENT);
  readonly #element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected readonly USER = USER;
  protected readonly chatbot = inject(ChatbotService);
  protected readonly conversation = this.chatbot.getConversa();
  protected readonly message = new FormControl('', { nonNullable: true });
  protected readonly list = viewChild<ElementRef<HTMLElement>>('list');
  protected readonly texts = ownTexts({
    pt: { send: 'Enviar', close: 'Fechar', typing: 'A escrever' },
    en: { send: 'Send', close: 'Close', typing: 'Typing' },
  });

  constructor() {
    super();
    this.viewName.set('UiChatbot');
    effect(() => (this.conversation.status() > 0 ? this.message.enable() : this.message.disable()));
    afterRenderEffect(() => {
      this.conversation.mensagens();
      const list = this.list()?.nativeElement;
      if (list) list.scrollTop = list.scrollHeight;
    });
  }

  sendMessage(): void {
    const text = this.message.value;
    if (!text.trim()) return;
    this.message.reset();
    this.chatbot.setTyping(true);
    this.conversation.append([{ owner: USER, text }]);
  }

  setMessage(text: string): void {
    this.message.setValue(text);
    this.sendMessage();
  }

  getStatusLabel(): string {
    const status = this.conversation.status();
    if (status === 0) return this.getLabel('estadoManutencao') || '';
    return this.getLabel(status > 0 ? 'estadoOn' : 'estadoOff') || '';
  }

  goTo(url: string): void {
    // The address comes from the server: a "javascript:" one would run in our page.
    if (/^https?:\/\//i.test(url)) this.#document.defaultView?.open(url, '_blank', 'noopener');
  }

  goToRoute(event: Event, url: string): void {
    event.preventDefault();
    void this.#router.navigateByUrl(url);
    this.emitContainerClose();
  }

  close(): void {
    this.#element.remove();
  }

  emitContainerOpen(): void {
    this.containerOpen.emit(true);
  }

  emitContainerClose(): void {
    this.containerClose.emit(true);
  }

  protected shorten(text = ''): string {
    return text.length > 56 ? `${text.slice(0, 53)}...` : text;
  }
}

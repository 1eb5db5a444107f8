import {
  afterRenderEffect,
  ApplicationRef,
  Component,
  computed,
  contentChild,
  effect,
  ElementRef,
  inject,
  input,
  output,
  viewChild,
} from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatDialogModule, MatDialogRef } from '@angular/material/dialog';
import { MatFormField } from '@angular/material/form-field';
import { MatProgressBar } from '@angular/material/progress-bar';
import { ownTexts } from '@core/config/own-texts';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { TourStep } from '@core/tour/tour-step';
import { HeldBack } from '../held-back';
import { LookBehind } from './look-behind';

/** A label as a view gives it. */
type Text = string | false | null | undefined;

/** The label of `key`, while the form is there and shows that key. */
export function labelIfVisible(
  form: { isVisible(key: string): unknown; getLabel(key: string): string | false } | undefined,
  key: string,
): string {
  return (!!form?.isVisible(key) && form.getLabel(key)) || '';
}

/**
 * The title, buttons and progress of a dialog, around its content. A button without a label is not
 * there; further ones, marked `dialogAction`, stand between the two.
 */
@Component({
  selector: 'dialog-frame',
  imports: [
    HeldBack,
    KelNgUiPreloader,
    LookBehind,
    MatButton,
    MatDialogModule,
    MatProgressBar,
    TourStep,
  ],
  templateUrl: './dialog-frame.html',
  styleUrl: './dialog-frame.scss',
  host: { '[attr.data-kind]': 'kind()' },
})
export class DialogFrame {
  /** A form is wide and starts at its title; a question is narrow and starts at its first button. */
  readonly kind = input<'form' | 'question'>('form');
  readonly heading = input<Text>();
  /** A spinner and a way out stand in for the title and the buttons. */
  readonly loading = input(false);
  /** A save is under way. Closed before the answer, the dialog could not tell its opener. */
  readonly busy = input<boolean | undefined>(false);
  /** The cancel button works while `busy`: nothing has been sent yet. */
  readonly canGiveUp = input<boolean | undefined>(false);
  readonly cancelLabel = input<Text>();
  readonly tabSkipsCancel = input(false);
  readonly confirmLabel = input<Text>();
  readonly canConfirm = input<boolean | undefined>(true);
  /** Why the confirm button is off; "" while it is on. */
  readonly heldBack = input<string | undefined>();
  /** The confirm button is not switched off while `busy`, though a press then does nothing. */
  readonly confirmStaysOn = input<boolean | undefined>(false);
  /**
   * Whether that reason can be pressed. It then emits `refused`, like a press on the confirm button
   * while that is off.
   */
  readonly explainsRefusal = input<boolean | undefined>(false);
  /** The names of its steps in a guided tour. */
  readonly tour = input<{ content?: string; cancel?: string; confirm?: string }>({});
  readonly cancelled = output();
  readonly confirmed = output();
  readonly refused = output();
  /** The guided tour moves on from the cancel button. */
  readonly tourPastCancel = output();

  protected readonly dialogRef = inject(MatDialogRef);
  protected readonly texts = ownTexts({
    pt: { loading: 'A carregar…', unnamed: 'Janela', close: 'Fechar' },
    en: { loading: 'Loading…', unnamed: 'Dialog', close: 'Close' },
  });
  protected readonly title = computed(
    () => this.heading() || (this.loading() ? this.texts().loading : ''),
  );

  /** Where a question also asks for a text, it describes the text's box, and else a button. */
  protected readonly field = contentChild(MatFormField);

  /** Shows the reason, whose id the buttons name as their description. */
  readonly why = viewChild(HeldBack);

  readonly #app = inject(ApplicationRef);
  readonly #element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  #wasLoading = false;

  constructor() {
    effect((onCleanup) => {
      if (!this.busy() || this.dialogRef.disableClose) return;
      this.dialogRef.disableClose = true;
      onCleanup(() => (this.dialogRef.disableClose = false));
    });
    afterRenderEffect(() => {
      if (this.loading()) this.#wasLoading = true;
      else if (this.#wasLoading) this.#focusContent();
    });
  }

  protected confirm(): void {
    // One tap leaves a field and presses the button, with no drawing in between.
    this.#app.tick();
    if (this.busy()) return;
    if (this.canConfirm()) this.confirmed.emit();
    else this.refused.emit();
  }

  /** Only while the focus is still on the frame: a user who has moved it keeps it. */
  #focusContent(): void {
    const title = this.#element.querySelector('h2');
    const focused = this.#element.ownerDocument.activeElement;
    if (focused !== title && !focused?.contains(this.#element)) return;
    const button = this.#element.querySelector<HTMLElement>('mat-dialog-actions button');
    ((this.kind() === 'question' && button) || title)?.focus();
  }
}

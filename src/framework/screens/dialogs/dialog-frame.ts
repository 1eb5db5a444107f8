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

/** A label from a view, which gives `false` for an empty one. */
type Text = string | false | null | undefined;

/** The label of `key`; "" if there is no form yet, or the form hides that key. */
export function labelIfVisible(
  form: { isVisible(key: string): unknown; getLabel(key: string): string | false } | undefined,
  key: string,
): string {
  return (!!form?.isVisible(key) && form.getLabel(key)) || '';
}

/**
 * A dialog's title, buttons and progress bar, around its content. A button without a label isn't
 * shown. Further buttons, with the attribute `dialogAction`, go between "cancel" and "confirm".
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
  /**
   * A form is wide, with the first focus on its title. A question is narrow, with the first focus
   * on the first field or button that the Tab key reaches.
   */
  readonly kind = input<'form' | 'question'>('form');
  readonly heading = input<Text>();
  /**
   * Shows a spinner, with only a close button, until the title and the buttons' labels are known.
   */
  readonly loading = input(false);
  /**
   * A save is running. Unless `canGiveUp` is on, the dialog stays open until the save has ended,
   * since the opener needs the result.
   */
  readonly busy = input<boolean | undefined>(false);
  /** Keeps the cancel button enabled while `busy`. True as long as nothing has been sent. */
  readonly canGiveUp = input<boolean | undefined>(false);
  readonly cancelLabel = input<Text>();
  readonly tabSkipsCancel = input(false);
  readonly confirmLabel = input<Text>();
  readonly canConfirm = input<boolean | undefined>(true);
  /** Why the confirm button is off; "" while it is on. */
  readonly heldBack = input<string | undefined>();
  /** Keeps the confirm button enabled while `busy`, though a click then does nothing. */
  readonly confirmStaysOn = input<boolean | undefined>(false);
  /**
   * Makes the reason in `heldBack` clickable. A click on it emits `refused`, as does a click on the
   * disabled confirm button.
   */
  readonly explainsRefusal = input<boolean | undefined>(false);
  /** The names of the dialog's parts as steps of a guided tour. */
  readonly tour = input<{ content?: string; cancel?: string; confirm?: string }>({});
  readonly cancelled = output();
  readonly confirmed = output();
  readonly refused = output();
  /** Emits when the guided tour moves on from the cancel button. */
  readonly tourPastCancel = output();

  protected readonly dialogRef = inject(MatDialogRef);
  protected readonly texts = ownTexts({
    pt: { loading: 'A carregar…', unnamed: 'Janela', close: 'Fechar' },
    en: { loading: 'Loading…', unnamed: 'Dialog', close: 'Close' },
  });
  protected readonly title = computed(
    () => this.heading() || (this.loading() ? this.texts().loading : ''),
  );

  /**
   * The text field, if a question has one. It must refer to the question in `aria-describedby`, so
   * that a screen reader reads the question. Without a field, one of the buttons refers to it.
   */
  protected readonly field = contentChild(MatFormField);

  /**
   * The component that shows the reason in `heldBack`. Buttons refer to its `id` in
   * `aria-describedby`.
   */
  readonly reasonElement = viewChild(HeldBack);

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
    // A single tap both leaves a field and clicks this button. Render first, so that `canConfirm`
    // takes the field's new value into account.
    this.#app.tick();
    if (this.busy()) return;
    if (this.canConfirm()) this.confirmed.emit();
    else this.refused.emit();
  }

  /**
   * After loading, focuses a form's title or a question's first button, unless the user has already
   * moved the focus.
   */
  #focusContent(): void {
    const title = this.#element.querySelector('h2');
    const focused = this.#element.ownerDocument.activeElement;
    if (focused !== title && !focused?.contains(this.#element)) return;
    const button = this.#element.querySelector<HTMLElement>('mat-dialog-actions button');
    ((this.kind() === 'question' && button) || title)?.focus();
  }
}

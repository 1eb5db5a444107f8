import { Component, computed, input, model, output, signal, type OnInit } from '@angular/core';
import { MatButton } from '@angular/material/button';
import type { MatDialogRef } from '@angular/material/dialog';
import { injectDialog } from '@core/inject-dialog';
import { nextTurn } from '@core/next-turn';
import { askBeforeClose } from '@framework/screens/dialogs/ask-before-close';
import { injectCloseRequests } from '@framework/screens/dialogs/inject-close-requests';
import { fieldRule } from '@framework/view-config/field-rule';
import type { ViewConfig } from '@framework/view-config/view-config';
import type { HostedRequestForm, RequestDialogData } from './frame/request-form';
import { REQUEST_FORMS } from './request-forms';
import { REQUEST_KINDS } from './request-kinds';

/** Offers the visible kinds of request in one dialog, and shows one form at a time. */
@Component({
  selector: 'add-events',
  imports: [MatButton, REQUEST_FORMS],
  templateUrl: './add-events.html',
  styles: `
    .kinds {
      /* The same padding for all buttons, so that none moves when the user chooses another. */
      --mat-button-filled-horizontal-padding: var(--kel-space-3);
      --mat-button-text-horizontal-padding: var(--kel-space-3);

      display: flex;
      flex-wrap: wrap;
      gap: var(--kel-space-2);
      margin-bottom: var(--kel-space-4);
    }
  `,
})
export class AddEvents implements OnInit {
  readonly data = input.required<RequestDialogData<never>>();
  readonly viewConfig = model<ViewConfig>();
  readonly dialogRef = input<MatDialogRef<unknown>>();
  readonly formChange = output<HostedRequestForm>();

  protected readonly kinds = REQUEST_KINDS.map(([kind]) => kind);
  protected readonly shownKind = computed(() => {
    const kind = this.kinds[this.#selected()];
    return this.isVisible(kind) ? kind : undefined;
  });

  readonly #dialog = injectDialog();
  readonly #selected = signal(0);
  readonly #takeOverClosing = injectCloseRequests(() => this.#form || this.close());
  #form?: HostedRequestForm;

  readonly close = (): void => askBeforeClose(this.#form, this.dialogRef(), this, this.#dialog);

  ngOnInit(): void {
    this.viewConfig.set(this.data().viewConfig);
    // While one form replaces another, neither of them handles Escape, so this component does.
    const dialogRef = this.dialogRef();
    if (dialogRef) this.#takeOverClosing(dialogRef);
  }

  /**
   * Removes the old form's steps from the dialog first, since their templates are destroyed with
   * the form.
   */
  changeForm(index: number): void {
    const form = this.#form;
    if (index === this.#selected() || form?.submitting()) return;
    if (!form) return this.#selected.set(index);
    form.forms.set([]);
    this.formChange.emit(form);
    nextTurn(() => {
      this.#form = undefined;
      this.#selected.set(index);
    });
  }

  onEvent(form: HostedRequestForm): void {
    this.#form = form;
    this.formChange.emit(form);
  }

  isVisible(key: string): boolean {
    return !!fieldRule(this.viewConfig(), 'edit', key)?.visible;
  }

  getLabel(key: string): string {
    return fieldRule(this.viewConfig(), 'edit', key)?.label ?? '';
  }

  isSelected(index: number): 'primary' | '' {
    return index === this.#selected() ? 'primary' : '';
  }
}

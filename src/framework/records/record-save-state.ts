import { Component, computed, inject, input } from '@angular/core';
import { FormArray, FormGroup, type AbstractControl } from '@angular/forms';
import { ownTexts } from '@core/config/own-texts';
import { RecordScreen, type EditScreen } from './record-screen';

/** In the place of a changed form's save button: the fields that keep it away, or that it is saving. */
@Component({
  selector: 'record-save-state',
  template: `
    @if (screen().submitting()) {
      <p>{{ texts().saving }}</p>
    } @else if (screen().form().dirty && screen().heldBack(); as reason) {
      <p>{{ reason }}</p>
    } @else if (unfinished(); as labels) {
      <p>{{ texts().complete }} {{ labels }}</p>
    }
  `,
  styles: `
    :host {
      position: absolute;
    }

    /* The page ends clear of it, as of the button. */
    :host(:has(p)) {
      position: static;
      grid-column: 1 / -1;
      height: 4rem;
    }

    p {
      position: fixed;
      z-index: 2;
      right: var(--kel-space-4);
      bottom: var(--kel-space-4);
      margin: 0 0 0 var(--kel-space-4);
      padding: var(--kel-space-2) var(--kel-space-4);
      border-radius: var(--mat-sys-corner-medium);
      background: var(--mat-sys-inverse-surface);
      box-shadow: var(--mat-sys-level2);
      color: var(--mat-sys-inverse-on-surface);
      font: var(--mat-sys-body-medium);
      pointer-events: none;
    }
  `,
  host: { role: 'status' },
})
export class RecordSaveState {
  /** Keys that the screen hides, or leaves out of its check, by rules of its own. */
  readonly except = input<readonly string[]>([]);

  protected readonly screen = inject<RecordScreen<EditScreen>>(RecordScreen).recordScreen;
  protected readonly texts = ownTexts({
    pt: { complete: 'Para gravar, complete:', saving: 'A gravar…' },
    en: { complete: 'To save, complete:', saving: 'Saving…' },
  });

  protected readonly unfinished = computed(() => {
    const form = this.screen().form();
    const keys = form.dirty ? invalidKeys(form, '', this.except()) : [];
    // The user knows the `upload` field by the label of its attach button.
    const labels = keys.map((key) => this.screen().getLabel(key === 'upload' ? 'attachBtn' : key));
    return [...new Set(labels)].filter(Boolean).join(', ');
  });
}

/** The keys of the invalid fields, in sub-forms and rows too. */
function invalidKeys(control: AbstractControl, key: string, except: readonly string[]): string[] {
  if (!control.invalid || except.includes(key)) return [];
  const own = control.errors && key ? [key] : [];
  if (control instanceof FormArray) {
    return [...own, ...control.controls.flatMap((row) => invalidKeys(row, key, except))];
  }
  const children = control instanceof FormGroup ? Object.entries(control.controls) : [];
  return [...own, ...children.flatMap(([name, child]) => invalidKeys(child, name, except))];
}

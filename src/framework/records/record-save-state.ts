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
  styleUrl: '../frame/fab/button-note.scss',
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

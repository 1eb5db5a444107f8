import { Component, inject } from '@angular/core';
import { RecordScreen, type EditScreen } from './record-screen';

/** Shows in place of a form's save button, and says why the form can't be saved. */
@Component({
  selector: 'record-save-state',
  template: `
    @let isWanted = screen().form().dirty || !screen().needsChange();
    @if (isWanted && screen().heldBack(); as reason) {
      <p>{{ reason }}</p>
    }
  `,
  styleUrl: '../frame/fab/button-note.scss',
  host: { role: 'status' },
})
export class RecordSaveState {
  protected readonly screen = inject<RecordScreen<EditScreen>>(RecordScreen).recordScreen;
}

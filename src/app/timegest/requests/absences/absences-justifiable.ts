import { Component } from '@angular/core';
import { ownTexts } from '@core/config/own-texts';
import { FormBase } from '@framework/screens/bases/form-base';
import type { JustifiableAbsence } from './absences-service';

/** The absences that a request will justify. The user must confirm them before it is sent. */
@Component({
  selector: 'absences-justifiable',
  template: `
    @if (formSpec()) {
      <p>{{ labelText('intro') }}</p>
      <ul>
        @for (absence of content(); track absence) {
          <li>
            <strong>{{ absence.Description }}</strong>
            <div>{{ periodOf(absence) }}</div>
          </li>
        }
      </ul>
    }
  `,
  styles: `
    p {
      margin: 0;
    }

    ul {
      margin: 0;
      padding: 0;
      list-style: none;
    }

    li {
      margin-top: var(--kel-space-4);
    }

    strong {
      font: var(--mat-sys-title-medium);
    }
  `,
})
export class AbsencesJustifiable extends FormBase<JustifiableAbsence[]> {
  readonly #mask = ownTexts({ pt: 'dddd, DD [de] MMMM [de] YYYY', en: 'dddd, DD MMMM YYYY' });

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_Ausencias_Justificaveis');
  }

  getDateFormat(date: unknown): string {
    return this.dateService.formatDate(date, this.#mask());
  }

  override needsChange(): boolean {
    return false;
  }

  temAlteracoes(): boolean {
    return true;
  }

  override async submit(): Promise<void> {
    this.update();
  }

  update(): void {
    this.dialogRef()?.close(true);
  }

  protected periodOf({ DtStart, DtEnd, HourStart, HourEnd }: JustifiableAbsence): string {
    const days = new Set([DtStart, DtEnd].filter(Boolean).map((day) => this.getDateFormat(day)));
    const hours = HourStart && HourEnd ? `, ${HourStart} – ${HourEnd}` : '';
    return [...days].join(' – ') + hours;
  }

  /** Skips the steps of a usual form: there are no fields to fill in, and no floating button. */
  protected override showView(): void {
    this.afterGetView();
  }
}

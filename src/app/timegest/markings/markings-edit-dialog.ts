import {
  afterNextRender,
  Component,
  ElementRef,
  inject,
  Injector,
  signal,
  viewChildren,
} from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MAT_DIALOG_DATA, MatDialogRef } from '@angular/material/dialog';
import { MatIcon } from '@angular/material/icon';
import dayjs from 'dayjs';
import { ownTexts } from '@core/config/own-texts';
import { asRows } from '@core/http/read-reply';
import { injectTellSave, type SaveResult } from '@core/http/save-result';
import { injectDialog } from '@core/inject-dialog';
import { nextTurn } from '@core/next-turn';
import { ColleagueName } from '@framework/frame/colleague/colleague-name';
import { ViewBase } from '@framework/screens/bases/view-base';
import { askBeforeClose } from '@framework/screens/dialogs/ask-before-close';
import { DialogFrame } from '@framework/screens/dialogs/dialog-frame';
import { injectCloseRequests } from '@framework/screens/dialogs/inject-close-requests';
import { LoadState } from '@framework/screens/load-state';
import { TIME_MASK } from '@framework/values/date-formats';
import type { ViewConfig } from '@framework/view-config/view-config';
import { MarkingRowTemplate, type MarkingRecord } from './clock-marking';
import { MarkingForm } from './marking-form';
import { formatDay } from './server-day';

export interface MarkingsEditData {
  mode: 'EDIT';
  markings?: MarkingRecord[] | MarkingRecord | '';
  /** "YYYY-MM-DD". */
  date: string;
  viewConfig?: ViewConfig;
}

/** Corrects an employee's markings of one day. Closes with `true` if any marking was saved. */
@Component({
  selector: 'marcacoes-edit-dialog',
  imports: [ColleagueName, DialogFrame, LoadState, MarkingForm, MatButton, MatIcon],
  templateUrl: './markings-edit-dialog.html',
  styleUrl: './markings-edit-dialog.scss',
})
export class MarkingsEditDialog extends ViewBase {
  readonly #data = inject<MarkingsEditData>(MAT_DIALOG_DATA);
  readonly #dialogRef = inject<MatDialogRef<unknown, boolean>>(MatDialogRef);
  readonly #dialogs = injectDialog();
  readonly #tell = injectTellSave();
  readonly #element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly #injector = inject(Injector);

  readonly markings = signal(asRows<MarkingRecord>(this.#data.markings) ?? []);
  readonly saving = signal(false);

  protected readonly forms = viewChildren(MarkingForm);
  readonly #mask = ownTexts({ pt: 'dddd, LL', en: 'dddd, D MMMM YYYY' });
  protected readonly day = formatDay(this.#data.date, this.#mask());
  protected readonly texts = ownTexts({
    pt: {
      title: 'Corrigir marcações',
      marking: 'Marcação',
      add: 'Adicionar marcação',
      close: 'Fechar',
      saved: 'submetido com sucesso',
      failed: (reason: string) => `erro ao submeter - ${reason}`,
      partly: (failed: number, saved: number) =>
        `Erro ao submeter ${failed} registos, ${saved} submetidos com sucesso`,
    },
    en: {
      title: 'Correct clockings',
      marking: 'Clocking',
      add: 'Add clocking',
      close: 'Close',
      saved: 'Submitted successfully',
      failed: (reason) => `Could not submit - ${reason}`,
      partly: (failed, saved) =>
        `${failed} could not be submitted, ${saved} submitted successfully`,
    },
  });

  /**
   * Called on Escape and on a click outside the dialog. The forms call this too, in place of their
   * own `close`.
   */
  protected readonly close = () => {
    const dirty = this.forms().some((one) => one.form().dirty);
    const all = { form: () => ({ dirty }), submitting: this.saving };
    askBeforeClose(all, this.#dialogRef, this, this.#dialogs);
  };

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_assiduidade');
    this.viewConfig.set(this.#data.viewConfig);
    // The forms react to Escape as well, but a day without markings has no form.
    injectCloseRequests(this.close)(this.#dialogRef);
  }

  addForm(): void {
    const added = new MarkingRowTemplate();
    added.Hour = dayjs().format(TIME_MASK);
    added.Type = this.markings().at(-1)?.Type === 'E' ? 'S' : 'E';
    this.markings.update((markings) => [...markings, added]);
    const enterTime = () => {
      const newest = 'marcacao-form:last-of-type input';
      const box = this.#element.querySelector<HTMLInputElement>(newest);
      box?.focus();
      // Wait until the autocomplete has written the time into its box.
      nextTurn(() => box?.select());
    };
    afterNextRender(enterTime, { injector: this.#injector });
  }

  dialogClose(): void {
    this.#dialogRef.close();
  }

  temFormsAlterados(): boolean {
    return this.forms().some((one) => one.temAlteracoes());
  }

  /** Sends every marking, changed or not. */
  async update(): Promise<void> {
    if (this.saving()) return;
    this.saving.set(true);
    const results = await Promise.all(this.forms().map((one) => one.update()));
    this.#tellOutcome(results);
    this.#dialogRef.close(results.some(({ status }) => status > 0));
  }

  /**
   * Why the markings can't be saved, or "" if they can. All are sent together, so one half-typed
   * hour blocks the others.
   */
  protected heldBack(): string {
    const changed = this.forms().filter((one) => one.form().dirty);
    const reasons = (changed.length ? changed : this.forms()).map((one) => one.heldBack());
    return reasons.find(Boolean) ?? '';
  }

  #tellOutcome(results: SaveResult[]): void {
    const failures = results.filter(({ status }) => status <= 0);
    const successes = results.filter(({ status }) => status > 0).length;
    const { saved, failed, partly } = this.texts();
    if (failures.length) {
      const [{ text: reason }] = failures;
      // The summary replaces the server's own message, so add that message below it.
      const text = successes ? `${partly(failures.length, successes)}\n${reason}` : failed(reason);
      this.#tell({ status: -1, text });
    } else if (successes) {
      this.#tell({ status: 1, text: saved });
    }
  }
}

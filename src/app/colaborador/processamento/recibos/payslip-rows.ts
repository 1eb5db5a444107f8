import { NgTemplateOutlet } from '@angular/common';
import { Component, computed, inject, input, output } from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import { monthNames } from '@framework/values/read-date';
import { latestFirst, type PayslipDocument } from './payslips';

/** One year's documents of one kind. Where they may be downloaded, each row is a button. */
@Component({
  selector: 'payslip-rows',
  imports: [MatIcon, NgTemplateOutlet],
  templateUrl: './payslip-rows.html',
  styleUrl: './payslip-rows.scss',
})
export class PayslipRows {
  readonly year = input.required<string>();
  readonly documents = input.required<readonly PayslipDocument[]>();
  readonly downloadable = input.required<boolean>();
  /** What a screen reader calls the list. */
  readonly listName = input('');
  /** The text that shows if the list is empty. */
  readonly none = input('');
  readonly chosen = output<PayslipDocument>();

  readonly #config = inject(ConfigService);
  readonly #verb = ownTexts({ pt: 'Descarregar', en: 'Download' });

  protected readonly rows = computed(() => {
    const months = monthNames('MMM', this.#config.getLanguage());
    return latestFirst(this.documents()).map((document) => {
      const { mes, descricao } = document;
      const month = months[Number(mes) - 1] ?? mes;
      // For voice control, the name must contain the visible text in the same order.
      const shown = `${month} ${descricao}`.trim();
      return { document, month, name: `${this.#verb()} ${shown}, ${this.year()}` };
    });
  });
}

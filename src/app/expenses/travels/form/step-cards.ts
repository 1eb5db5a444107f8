import { Component, Directive, inject, input } from '@angular/core';
import { MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';
import { RepeatedPresses } from '@core/presses';
import { KelNgDateService } from '@framework/dates/date-service';
import { asText } from '@framework/values/texts';
import type { ViewConfig } from '@framework/view-config/view-config';
import type { TravelDisplacement } from '../travel-displacement';
import type { TravelExpense } from '../travel-expense';

export type StepAction = `${'EDITAR' | 'REMOVER'}${'DESLOCACAO' | 'DESPESA'}`;

type Row = TravelDisplacement | TravelExpense;

const joined = (...parts: unknown[]) => parts.filter(Boolean).join(' - ');

/** The card of one row of the travel form. */
@Directive()
abstract class StepCard<T extends Row> {
  readonly content = input.required<T>();
  readonly viewConfig = input<ViewConfig>();
  readonly index = input.required<number>();
  readonly toggleAction = input.required<(action: StepAction, row: T, index: number) => void>();

  protected abstract readonly subject: 'DESLOCACAO' | 'DESPESA';
  protected readonly texts = ownTexts({
    pt: { edit: 'Editar', remove: 'Remover' },
    en: { edit: 'Edit', remove: 'Remove' },
  });

  readonly #presses = inject(RepeatedPresses);

  /** The heading, then the lines below it. */
  protected abstract lines(): string[];

  protected act(verb: 'EDITAR' | 'REMOVER'): void {
    this.#presses.swallowRest();
    this.toggleAction()(`${verb}${this.subject}`, this.content(), this.index());
  }
}

@Component({
  selector: 'viagens-deslocacao-card-mobile',
  imports: [MatIcon, MatIconButton],
  templateUrl: './step-card.html',
  styleUrl: './step-card.scss',
})
export class TravelDisplacementCard extends StepCard<TravelDisplacement> {
  protected readonly subject = 'DESLOCACAO';

  protected lines(): string[] {
    const { departure, destination, dataBegin, horaBegin, dataEnd, horaEnd } = this.content();
    return [
      joined(departure?.description, destination?.description),
      joined(KelNgDateService.getDateStr(dataBegin), horaBegin),
      joined(KelNgDateService.getDateStr(dataEnd), horaEnd),
    ];
  }
}

@Component({
  selector: 'viagens-despesas-card-mobile',
  imports: [MatIcon, MatIconButton],
  templateUrl: './step-card.html',
  styleUrl: './step-card.scss',
})
export class TravelExpenseCard extends StepCard<TravelExpense> {
  protected readonly subject = 'DESPESA';

  protected lines(): string[] {
    const { tipo, data, expObs } = this.content();
    return [asText(tipo?.description), KelNgDateService.getDateStr(data), expObs];
  }
}

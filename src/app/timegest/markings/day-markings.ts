import { Component, computed, input, output } from '@angular/core';
import { MatIcon } from '@angular/material/icon';
import { ownTexts } from '@core/config/own-texts';
import { TryAgain } from '@framework/screens/try-again';
import { fieldRule } from '@framework/view-config/field-rule';
import type { ViewConfig } from '@framework/view-config/view-config';
import { clockIcon, registerClockIcons } from './clock-icons';
import type { DayHours, MarkingRecord } from './clock-marking';
import { formatDay } from './server-day';

/** The clock markings of one day, optionally with its schedule and balance. */
@Component({
  selector: 'assiduidadeMarcacoes',
  imports: [MatIcon, TryAgain],
  templateUrl: './day-markings.html',
  styleUrl: './day-markings.scss',
})
export class DayMarkings {
  readonly marcacoes = input<readonly MarkingRecord[] | null | undefined>([]);
  readonly viewConfig = input<ViewConfig>();
  /** The day, shown as a subtitle. */
  readonly date = input<unknown>();
  readonly sch = input<DayHours | null | undefined>({});
  readonly hasSch = input(false);
  readonly hasBalance = input(false);
  readonly balance = input<string>();
  /** The width of an item in percent, where no `date` is given. */
  readonly flexPerItem = input<number | string>();
  /** The markings could not be read, which is not the same as a day without any. */
  readonly unread = input(false);
  readonly again = output();

  protected readonly clockIcon = clockIcon;
  protected readonly subtitle = computed(() =>
    // The date library's short name for Saturday lacks its accent: shorten the full name.
    formatDay(this.date(), 'dddd, DD MMMM YYYY').replace(/^(.{3})[^,]*/, '$1'),
  );
  protected readonly items = computed(() => (this.marcacoes() ?? []).filter((one) => one?.Hour));
  protected readonly itemWidth = computed(() =>
    this.date() ? 44 : parseFloat(String(this.flexPerItem())) || null,
  );
  protected readonly periods = computed(() => {
    const { HE1, HS1, HE2, HS2 } = this.sch() ?? {};
    if (!this.hasSch() || !HE1) return [];
    return [`${HE1}-${HS1 ?? ''}`, HE2 ? `${HE2}-${HS2 ?? ''}` : ''].filter(Boolean);
  });
  protected readonly texts = ownTexts({
    pt: {
      schedule: 'Horário',
      readFailed: 'Não foi possível carregar as marcações.',
    },
    en: {
      schedule: 'Schedule',
      readFailed: "The clockings couldn't be loaded.",
    },
  });

  constructor() {
    registerClockIcons();
  }

  getLabel(key: string): string {
    return fieldRule(this.viewConfig(), 'view', key)?.label ?? '';
  }

  isVisible(key: string): boolean {
    return !!fieldRule(this.viewConfig(), 'view', key)?.visible;
  }

  protected directionOf({ Type }: MarkingRecord): string {
    return this.getLabel(Type === 'E' ? 'labelEntrada' : 'labelSaida');
  }
}

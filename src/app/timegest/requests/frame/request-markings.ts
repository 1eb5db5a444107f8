import { Component, computed, effect, inject, input, signal, untracked } from '@angular/core';
import { MatExpansionModule } from '@angular/material/expansion';
import { MatProgressSpinner } from '@angular/material/progress-spinner';
import { ownTexts } from '@core/config/own-texts';
import {
  injectScreenFields,
  RecordScreen,
  type EditScreen,
} from '@framework/records/record-screen';
import { FormReads } from '@framework/screens/bases/form-reads';
import type { MarkingRecord } from '../../markings/clock-marking';
import { DayMarkings } from '../../markings/day-markings';
import { compactDay } from '../../markings/server-day';

/**
 * A collapsed panel with the markings of the row's start day, where the user can look up the hours.
 */
@Component({
  selector: 'request-markings',
  imports: [DayMarkings, MatExpansionModule, MatProgressSpinner],
  template: `
    <mat-expansion-panel class="mat-elevation-z0">
      <mat-expansion-panel-header>
        <mat-panel-title>
          {{ screen().getLabel('marcacoes') || '' }}
          @if (reads.missing('awaited').length) {
            <mat-spinner diameter="16" [attr.aria-label]="loadingText()" />
          }
        </mat-panel-title>
      </mat-expansion-panel-header>
      @if (!reads.missing('awaited').length) {
        <assiduidadeMarcacoes
          [marcacoes]="markings()"
          [viewConfig]="screen().viewConfig()"
          [hasBalance]="false"
          [unread]="reads.isUnread(this)"
          (again)="reads.askAgain()"
        />
      }
    </mat-expansion-panel>
  `,
  styles: `
    :host {
      --mat-expansion-container-elevation-shadow: none;
      --mat-expansion-container-background-color: transparent;
      --mat-expansion-container-shape: var(--mat-sys-corner-small);
      --mat-expansion-header-expanded-state-height: 3rem;
      --mat-expansion-header-collapsed-state-height: 3rem;

      display: block;
      margin-bottom: var(--kel-space-6);
    }

    mat-expansion-panel {
      border: 1px solid var(--mat-sys-outline-variant);
    }

    mat-expansion-panel-header {
      padding-inline: var(--kel-space-4);
    }

    mat-panel-title {
      gap: var(--kel-space-2);
    }
  `,
})
export class RequestMarkings {
  readonly service = input.required<{ getMarcacoesDia(day: unknown): Promise<MarkingRecord[]> }>();

  protected readonly screen = inject<RecordScreen<EditScreen>>(RecordScreen).recordScreen;
  protected readonly markings = signal<MarkingRecord[]>([]);
  protected readonly loadingText = ownTexts({ pt: 'A carregar…', en: 'Loading…' });
  /** Separate from the form's own reads, since a request can be sent without waiting for these. */
  protected readonly reads = new FormReads();

  readonly #fields = injectScreenFields();
  readonly #day = computed(() => compactDay(this.#fields().control('dataInicio')?.value));

  constructor() {
    effect(() => {
      const day = this.#day();
      const read = () => this.service().getMarcacoesDia(day);
      const lookUp = { owner: this, target: this, name: '' };
      untracked(() => {
        this.reads.drop(this);
        if (day) this.reads.ask(lookUp, read, (markings) => this.markings.set(markings));
      });
    });
  }
}

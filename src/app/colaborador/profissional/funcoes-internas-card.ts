import { Component, computed, inject, input } from '@angular/core';
import { MatButton } from '@angular/material/button';
import { ActivatedRoute, Router } from '@angular/router';
import { TourStep } from '@core/tour/tour-step';
import { RecordCard, type CardAction } from '@framework/records/record-card';
import { RecordScreen } from '@framework/records/record-screen';
import { ReadCardBase } from '@framework/screens/bases/read-card-base';
import { injectPeriodOf, type InternalFunction } from './internal-function';
import { ProfessionalService } from './professional-service';

@Component({
  selector: 'app-funcoes-internas-card',
  imports: [MatButton, RecordCard, RecordScreen, TourStep],
  template: `
    <record-card
      icon="assignment_ind"
      [recordScreen]="this"
      [tourStep]="'funcoes-internas-card-' + index()"
      [heading]="card().FUNC_INT_DESC_REDZ"
      [subheading]="period()"
      [actions]="actions()"
    >
      @if (!isMobile && isVisible('menuConsultar')) {
        <button
          cardFoot
          matButton
          type="button"
          [attr.aria-label]="labelText('menuConsultar') + ' ' + card().FUNC_INT_DESC_REDZ"
          [tourStep]="'funcoes-int-card-consult-' + index()"
          (click)="consultar(card())"
          (next)="consultar(card())"
        >
          {{ labelText('menuConsultar') }}
        </button>
      }
    </record-card>
  `,
})
export class FuncoesInternasCard extends ReadCardBase<undefined> {
  readonly #service = inject(ProfessionalService);
  readonly #router = inject(Router);
  readonly #route = inject(ActivatedRoute);

  readonly card = input.required<InternalFunction>();
  readonly index = input(0);

  protected readonly isMobile = this.#service.isMobile();
  readonly #periodOf = injectPeriodOf();
  protected readonly period = computed(() => this.#periodOf(this.card()));
  protected readonly actions = computed<CardAction[]>(() => {
    if (this.isMobile) return [];
    const card = this.card();
    const consult = { key: 'menuConsultar', icon: 'visibility', run: () => this.consultar(card) };
    const download = {
      label: this.labelText('menuDownload'),
      icon: 'file_download',
      run: () => this.download(card),
    };
    return card.DOCUMENT_LINK ? [consult, download] : [consult];
  });

  consultar(card: InternalFunction): void {
    if (this.isMobile) return;
    this.#service.setFuncaoInterna(card);
    void this.#router.navigate(['FuncoesInternasDesc'], { relativeTo: this.#route });
  }

  download(card: InternalFunction): void {
    if (!this.isMobile) this.#service.saveDocument(card);
  }
}

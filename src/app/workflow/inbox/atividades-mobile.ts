import { Component, inject } from '@angular/core';
import { ActivatedRoute, Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { askedEarly } from '@core/asked-early';
import { nothingIfUnread } from '@core/http/read-reply';
import { ViewBase } from '@framework/screens/bases/view-base';
import { LoadState } from '@framework/screens/load-state';
import { whenStored } from '@framework/screens/when-stored';
import type { WorkflowModel } from '@shell/workflow/workflow-records';
import { WorkflowService } from '@shell/workflow/workflow-service';
import { injectAreaCrumb } from '../workflow-places';
import { CountedList } from './counted-list';

/** Lists the kinds of request that wait for the user's decision. */
@Component({
  selector: 'atividades-mobile',
  imports: [CountedList, LoadState],
  template: `
    @if (formSpec()) {
      <h1>{{ labelText('Titulo') }}</h1>
    }
    @if (!loaded()) {
      <load-state [page]="this" />
    } @else if (content().length) {
      <counted-list [rows]="content()" (choose)="setModelo($event)" />
    } @else {
      <p class="kel-no-data kel-state">{{ labelText('noData') }}</p>
    }
  `,
  styles: `
    h1 {
      margin: 0 0 var(--kel-space-1);
      padding: 10px var(--kel-space-2);
      font: var(--mat-sys-title-large);

      @media (min-width: 37.5em) {
        padding-inline: 0;
      }
    }

    counted-list {
      max-width: 40rem;
    }
  `,
})
export class AtividadesMobile extends ViewBase<WorkflowModel[]> {
  readonly #workflow = inject(WorkflowService);
  readonly #router = inject(Router);
  readonly #route = inject(ActivatedRoute);
  readonly #showAreaCrumb = injectAreaCrumb();
  #models!: Promise<WorkflowModel[]>;

  constructor() {
    super();
    this.viewName.set('FenwafluxosDeTrabalhoMain_fluxosDeTrabalhoGroup');
    // After a decision, updates the list without a spinner, so that the approver can go on working.
    whenStored(() => {
      if (!this.loaded()) return void this.start();
      const show = (models: WorkflowModel[]) => this.content.set(models);
      void this.unlessOvertaken(this.#read()).then(show, nothingIfUnread);
    });
  }

  override beforeGetView(): void {
    super.beforeGetView();
    this.#models = askedEarly(this.#read());
  }

  override setConfigurations(): void {
    this.#showAreaCrumb();
    void this.showWhenRead(this.#models, (models) => this.content.set(models));
  }

  setModelo(model: WorkflowModel): void {
    this.#workflow.setSelectedModel(model);
    void this.#router.navigate(['Atividades'], { relativeTo: this.#route });
  }

  #read(): Promise<WorkflowModel[]> {
    return firstValueFrom(this.#workflow.getModelosObs());
  }
}

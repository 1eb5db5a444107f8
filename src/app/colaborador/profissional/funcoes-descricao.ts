import {
  Component,
  computed,
  inject,
  signal,
  viewChild,
  type OnInit,
  type TemplateRef,
} from '@angular/core';
import { MatButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { Router } from '@angular/router';
import { asRows } from '@core/http/read-reply';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { TourStep } from '@core/tour/tour-step';
import { KelNgUiStepper } from '@framework/fields/stepper/stepper';
import type { StepperFormList } from '@framework/fields/stepper/stepper-form-entry';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { RecordCard } from '@framework/records/record-card';
import { RecordScreen } from '@framework/records/record-screen';
import { RecordValue } from '@framework/records/record-value';
import { FormBase } from '@framework/screens/bases/form-base';
import { injectGoBack } from '@framework/screens/inject-go-back';
import { RECORD_PROCESS } from '../bases/record-process';
import {
  FUNCTIONS_VIEW,
  injectPeriodOf,
  type InternalFunction,
  type Skill,
} from './internal-function';
import { ProfessionalService } from './professional-service';

const STEPS = [
  'caracteristicasForm',
  'responsabilidadesForm',
  'competenciasForm',
  'familiasForm',
  'requisitosForm',
];

/** A stepper with a job's description, opened from the job's card. */
@Component({
  selector: 'app-funcoes-descricao',
  imports: [
    KelNgUiPreloader,
    KelNgUiStepper,
    MatButton,
    MatIcon,
    RecordCard,
    RecordScreen,
    RecordValue,
    TourStep,
  ],
  templateUrl: './funcoes-descricao.html',
  styles: `
    :host {
      --mat-stepper-container-color: transparent;
    }

    .bar {
      display: flex;
      flex-wrap: wrap;
      justify-content: space-between;
    }

    record-card {
      height: auto;
      margin-block: var(--kel-space-2);
    }
  `,
})
export class FuncoesDescricao extends FormBase<InternalFunction> implements OnInit {
  readonly #functions = inject(ProfessionalService);
  readonly #colleagues = inject(KelColaboradorService);
  readonly #toolbar = inject(ToolbarService);
  readonly #router = inject(Router);
  readonly goBack = injectGoBack();

  readonly forms = signal<StepperFormList>([]);

  private readonly step = viewChild.required<TemplateRef<unknown>>('step');
  readonly #periodOf = injectPeriodOf();
  protected readonly period = computed(() => this.#periodOf(this.content()));
  protected readonly skills = computed(() =>
    (asRows<Skill>(this.content().SKILLS) ?? []).map((skill) => skill.SKILL_DESCRIPTION),
  );

  override ngOnInit(): void {
    const chosen = this.#functions.getFuncaoInterna();
    if (!chosen) return this.goBack();
    this.viewName.set(FUNCTIONS_VIEW);
    // A copy, since a form writes its empty fields into its record.
    this.content.set({ ...chosen });
    super.ngOnInit();
  }

  override afterGetView(): void {
    this.forms.set(
      STEPS.filter((key) => this.isVisible(key)).map((key) => ({
        id: key,
        title: this.getLabel(key),
        group: this.form().controls[key],
        template: this.step(),
        optional: false,
        component: this,
      })),
    );
    super.afterGetView();
  }

  override setConfigurations(): void {
    this.#colleagues.hideColabAutocompleteVisble();
    this.#colleagues.setWfProc(RECORD_PROCESS);
    if (this.isVisible('N1')) {
      const name = this.labelText('N1');
      this.#toolbar.setHeaderLocation({
        name,
        route: this.#router.url,
        group: this.viewName(),
        order: 2,
      });
    }
    super.setConfigurations();
  }

  override configFab(): void {}

  download(): void {
    this.#functions.saveDocument(this.content());
  }
}

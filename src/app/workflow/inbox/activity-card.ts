import { Component, computed, inject, input, output } from '@angular/core';
import { MatButton, MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { ActivatedRoute, Router } from '@angular/router';
import { UserAvatar } from '@core/auth/user-avatar';
import { ownTexts } from '@core/config/own-texts';
import { HttpApiService } from '@core/http/http-api-service';
import { injectDialog } from '@core/inject-dialog';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { fieldRule } from '@framework/view-config/field-rule';
import type { ViewConfig } from '@framework/view-config/view-config';
import type { WorkflowActivity } from '@shell/workflow/workflow-records';
import { WorkflowService } from '@shell/workflow/workflow-service';
import { detailRouteOf } from '../approval-model-code';
import { isQueued } from '../decisions';
import { openHistory } from '@shell/workflow/historic/open-history';
import { ActivityErrorDialog, type ActivityErrorData } from './activity-error-dialog';

/**
 * One request in the inbox: the requester's number, a checkbox, and buttons for its history and its
 * page.
 */
@Component({
  selector: 'activityCard',
  imports: [MatButton, MatIcon, MatIconButton, UserAvatar],
  templateUrl: './activity-card.html',
  styleUrl: './activity-card.scss',
  host: { class: 'kel-card', role: 'article', '[attr.aria-label]': 'name()' },
})
export class ActivityCard {
  readonly actividade = input.required<WorkflowActivity>();
  readonly viewConfig = input<ViewConfig>();
  readonly canSelect = input(false);
  /** Whether the floating button offers an action for the marked requests. */
  readonly canDecide = input(false);
  readonly onSelect = output<boolean>();
  /** Emits just before the request's page opens. */
  readonly opened = output();

  readonly #workflow = inject(WorkflowService);
  readonly #server = inject(HttpApiService).getHttpServer();
  readonly #router = inject(Router);
  readonly #route = inject(ActivatedRoute);
  readonly #toolbar = inject(ToolbarService);
  readonly #dialogs = injectDialog();

  protected readonly toDecision = ownTexts({ pt: 'Ir para a decisão', en: 'Go to the decision' });
  protected readonly errorTitle = ownTexts({
    pt: 'Atividade em erro',
    en: 'Activity with an error',
  });
  protected readonly photo = computed(() => {
    const { photoUrl } = this.actividade();
    return photoUrl ? this.#server + photoUrl : '';
  });
  protected readonly queued = computed(() => isQueued(this.actividade()));
  protected readonly process = computed(
    () => `${this.labelText('labelProcesso')} ${this.actividade().id_ins_model}`,
  );
  /**
   * Part of the controls' accessible names: otherwise a screen reader would read the same names on
   * every card.
   */
  protected readonly name = computed(() => `${this.actividade().user_key}, ${this.process()}`);

  select(): void {
    if (!this.canSelect()) return;
    this.actividade().selected = !this.actividade().selected;
    this.onSelect.emit(true);
  }

  showConsultar(): boolean {
    return !['APR', 'CAN', 'REJ'].includes(this.actividade().status ?? '');
  }

  gotoDetalhe(): void {
    const page = detailRouteOf(this.actividade().code_model);
    this.#workflow.setSelectedActivity(this.actividade());
    this.opened.emit();
    void this.#router.navigate([`../FluxosTrabalhoDetalhe/${page}`], { relativeTo: this.#route });
  }

  protected openActions(): void {
    this.#toolbar.openFabMenu();
  }

  openHistorico(): void {
    openHistory(this.#dialogs, this.actividade().id_ins_model, this.viewConfig());
  }

  openErrorDialog(): void {
    const data: ActivityErrorData = {
      title: this.errorTitle(),
      message: this.actividade().actError ?? '',
      closeLabel: this.labelText('closeBtn'),
    };
    this.#dialogs.open(ActivityErrorDialog, { data });
  }

  getLabel(key: string): string | false {
    const rule = fieldRule(this.viewConfig(), 'view', key, 'error');
    return rule ? rule.label || false : '';
  }

  protected labelText(key: string): string {
    return this.getLabel(key) || '';
  }

  protected named(key: string): string {
    return `${this.labelText(key)} ${this.name()}`;
  }
}

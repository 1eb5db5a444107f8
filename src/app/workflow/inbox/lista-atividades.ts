import { Component, computed, inject, signal, type OnInit } from '@angular/core';
import { MatButton, MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { HttpApiService } from '@core/http/http-api-service';
import { Latest } from '@core/latest';
import { GrowingList } from '@framework/records/growing-list';
import { MoreCards } from '@framework/records/more-cards';
import { FailedState } from '@framework/screens/bases/failed-state';
import { ViewBase } from '@framework/screens/bases/view-base';
import { LoadState, type LoadingScreen } from '@framework/screens/load-state';
import { whenStored } from '@framework/screens/when-stored';
import { asText } from '@framework/values/texts';
import type {
  WorkflowAction,
  WorkflowActivity,
  WorkflowActivityType,
  WorkflowModel,
} from '@shell/workflow/workflow-records';
import { WorkflowService } from '@shell/workflow/workflow-service';
import { Decisions, isQueued } from '../decisions';
import { SendingBar } from '../sending-bar';
import { injectAreaCrumb, MODELS_ADDRESS } from '../workflow-places';
import { ActivityCard } from './activity-card';
import { decisionsFor, distinctActions } from './bulk-action';
import { CountedList } from './counted-list';

const keyOf = (type?: WorkflowActivityType) =>
  [type?.id_model, type?.id, type?.user_id || ''].map(asText).join(':');

/** The steps of one model, and the activities that wait at one of them. Many can be decided at once. */
@Component({
  selector: 'app-lista-atividades',
  imports: [
    ActivityCard,
    CountedList,
    LoadState,
    MatButton,
    MatIcon,
    MatIconButton,
    MoreCards,
    SendingBar,
  ],
  templateUrl: './lista-atividades.html',
  styleUrl: './lista-atividades.scss',
})
export class ListaAtividades extends ViewBase<WorkflowActivity[] | undefined> implements OnInit {
  readonly #workflow = inject(WorkflowService);
  readonly #decisions = inject(Decisions);
  readonly #http = inject(HttpApiService);
  readonly #router = inject(Router);
  readonly #showAreaCrumb = injectAreaCrumb();
  readonly #reads = new Latest();
  readonly #failed = new FailedState();
  /** Marks lie on the plain records. The floating button is drawn elsewhere, and needs signals. */
  readonly #marked = signal<WorkflowActivity[]>([]);
  readonly #actions = signal<WorkflowAction[]>([]);
  protected readonly isSending = computed(() =>
    this.#marked().some((activity) => this.#decisions.isUnderWay(activity)),
  );

  protected readonly cards = new GrowingList<WorkflowActivity>();
  /** A failed read takes the place of the cards alone. */
  protected readonly cardsState: LoadingScreen = {
    error: this.#failed.error,
    errorText: () => this.#failed.text(this.viewConfig(), this.defaultErrorText()),
    start: () => this.#readAgain(),
  };

  readonly modelo = this.#workflow.getSelectedModel();
  readonly tiposAtividades = signal<WorkflowActivityType[]>([]);
  readonly tipoAtividade = signal<WorkflowActivityType | undefined>(undefined);
  readonly visibleCards = this.cards.visible;
  readonly sliceBy = this.cards.sliceBy;
  readonly loadingMore = this.cards.loadingMore;
  readonly loading = signal(true);
  /** What "select all" did last. */
  selected = false;

  constructor() {
    super();
    this.viewName.set('FenwafluxosDeTrabalhoMain_Actividades');
    whenStored(() => {
      // Of many decisions, only a part has been sent.
      if (!this.modelo || this.isSending()) return;
      void this.#workflow.actualizaNumActivities();
      void this.#readTypes(this.modelo);
    });
  }

  override ngOnInit(): void {
    if (!this.modelo) return this.goBack();
    super.ngOnInit();
    void this.#readTypes(this.modelo);
  }

  override afterGetView(): void {
    this.#showAreaCrumb();
    super.afterGetView();
  }

  override configFab(): void {
    if (!this.isVisible('fab')) return;
    this.fabService.take(this, {
      name: this.getLabel('fab'),
      icon: 'swap_horiz',
      visible: 'isFabVisible',
      menu: {
        items: this.#actions().map((action) => ({ label: action.label, elem: action })),
        choose: 'setActionInsActivities',
      },
    });
  }

  isFabVisible(): boolean {
    const isBusy = this.loading() || this.loadingMore() || this.isSending();
    return this.isVisible('fab') && !isBusy && this.#actions().length > 0;
  }

  async refreshData(type: WorkflowActivityType): Promise<void> {
    const isLatest = this.#reads.begin();
    this.loading.set(true);
    this.#failed.error.set(false);
    this.#show(undefined);
    this.tipoAtividade.set(type);
    this.#workflow.setSelectedActivityType(type);
    try {
      const activities = await this.unlessOvertaken(this.#workflow.getActivities(type));
      for (const activity of activities) {
        activity.selected = this.#decisions.isMarked(activity) && !isQueued(activity);
      }
      if (isLatest()) this.#show(activities);
    } catch (failure) {
      if (isLatest()) this.#failed.fail(failure);
    }
    if (isLatest()) this.loading.set(false);
  }

  selectAll(): void {
    this.selected = !this.selected;
    for (const activity of this.content() ?? []) activity.selected = this.selected;
    this.configMenuItems();
  }

  configMenuItems(): void {
    const activities = this.content() ?? [];
    this.#decisions.keepMarks(activities);
    this.#marked.set(activities.filter(({ selected }) => selected));
    this.#actions.set(distinctActions(this.visibleCards()));
    this.configFab();
  }

  async setActionInsActivities(action: WorkflowAction): Promise<void> {
    const decisions = decisionsFor(this.content() ?? [], action);
    const viewConfig = this.viewConfig();
    if (!decisions.length || !viewConfig) return;
    const comment = await this.unlessOvertaken(this.#decisions.ask(decisions, viewConfig));
    if (comment === undefined) return;

    const taken = await this.#decisions.send(decisions, comment);
    if (taken === decisions.length) {
      this.#http.handleSuccessMessage(this.labelText('submitSuccessMsg'));
    }
  }

  /** The way back from a request leads to where its card was. */
  protected notePlace(): void {
    this.cards.leave(keyOf(this.tipoAtividade()));
  }

  loadMore(): void {
    this.cards.loadMore();
  }

  goBack(): void {
    void this.#router.navigateByUrl(MODELS_ADDRESS);
  }

  #readAgain(): unknown {
    const type = this.tipoAtividade();
    return type ? this.refreshData(type) : this.modelo && this.#readTypes(this.modelo);
  }

  async #readTypes(model: WorkflowModel): Promise<void> {
    this.loading.set(true);
    this.#failed.error.set(false);
    this.#show(undefined);
    try {
      const read = firstValueFrom(this.#workflow.getActivityTypesObs(model));
      this.tiposAtividades.set(await this.unlessOvertaken(read));
    } catch (failure) {
      this.#failed.fail(failure);
    }
    // Once its last activity is decided, the server no longer lists the type that was chosen.
    const stored = keyOf(this.#workflow.getSelectedActivityType());
    const types = this.tiposAtividades();
    const type = types.find((type) => keyOf(type) === stored) ?? types.at(0);
    if (type) await this.refreshData(type);
    else this.loading.set(false);
  }

  #show(activities: WorkflowActivity[] | undefined): void {
    this.content.set(activities);
    this.cards.set(activities ?? [], activities && keyOf(this.tipoAtividade()));
    this.configMenuItems();
  }
}

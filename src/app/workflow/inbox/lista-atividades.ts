import { Component, computed, inject, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButton, MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { firstValueFrom } from 'rxjs';
import { ownTexts } from '@core/config/own-texts';
import { nothingIfUnread } from '@core/http/read-reply';
import { Latest } from '@core/latest';
import { GrowingList } from '@framework/records/growing-list';
import { MoreCards } from '@framework/records/more-cards';
import { FailedState } from '@framework/screens/bases/failed-state';
import { ViewBase } from '@framework/screens/bases/view-base';
import { injectGoBack } from '@framework/screens/inject-go-back';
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
import { Decisions, offeredActions } from '../decisions';
import { SendingBar } from '../sending-bar';
import { injectAreaCrumb, MODELS_ADDRESS } from '../workflow-places';
import { ActivityCard } from './activity-card';
import { decisionsFor, distinctActions, markedOf } from './bulk-action';
import { CountedList } from './counted-list';

const keyOf = (type?: WorkflowActivityType) =>
  [type?.id_model, type?.id, type?.user_id || ''].map(asText).join(':');

const offersAction = (activity: WorkflowActivity) => offeredActions(activity).length > 0;

/**
 * The approval steps of one kind of request, and the requests ("activities") that wait at the
 * chosen step. The approver can decide on several at once.
 */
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
  readonly #showAreaCrumb = injectAreaCrumb();
  readonly goBack = injectGoBack(MODELS_ADDRESS);
  readonly #reads = new Latest();
  readonly #failed = new FailedState();
  /**
   * The marked activities, including those whose cards don't show yet. A mark is a plain property
   * of the activity, not a signal, so `configMenuItems` updates this list after each change.
   */
  protected readonly marked = signal<WorkflowActivity[]>([]);
  readonly #actions = computed(() => distinctActions(this.marked()));
  protected readonly isSending = computed(() =>
    this.marked().some((activity) => this.#decisions.isUnderWay(activity)),
  );
  protected readonly markTexts = ownTexts({
    pt: {
      count: (marked: number, all: number) => `${marked} de ${all} selecionados`,
      clear: 'Limpar',
    },
    en: { count: (marked, all) => `${marked} of ${all} selected`, clear: 'Clear' },
  });

  protected readonly cards = new GrowingList<WorkflowActivity>();
  /** After a failed read, the error shows in place of the cards. The rest of the page stays. */
  protected readonly cardsState: LoadingScreen = {
    error: this.#failed.error,
    errorText: () => this.#failed.text(this.viewConfig(), this.defaultErrorText()),
    start: () => this.modelo && this.#readTypes(this.modelo),
  };

  protected readonly markCount = computed(() => {
    const marked = this.marked().length;
    return marked ? this.markTexts().count(marked, this.cards.items().length) : '';
  });

  readonly modelo = this.#workflow.getSelectedModel();
  readonly tiposAtividades = signal<WorkflowActivityType[]>([]);
  readonly tipoAtividade = signal<WorkflowActivityType | undefined>(undefined);
  readonly visibleCards = this.cards.visible;
  readonly sliceBy = this.cards.sliceBy;
  readonly loadingMore = this.cards.loadingMore;
  readonly loading = signal(true);

  constructor() {
    super();
    this.viewName.set('FenwafluxosDeTrabalhoMain_Actividades');
    this.#decisions.gone.pipe(takeUntilDestroyed()).subscribe((ids) => {
      const left = this.content()?.filter(({ id }) => !ids.has(String(id)));
      if (left) this.#show(left);
    });
    whenStored(() => void this.#readAgain());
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
    this.#show(undefined);
    await this.#readActivities(type);
  }

  /**
   * Whether the activity can be marked. It must offer an action, or there would be nothing to
   * decide.
   */
  canSelect(activity: WorkflowActivity): boolean {
    return this.isVisible('fab') && offersAction(activity);
  }

  /**
   * Marks all activities that can be marked, including those whose cards don't show yet. If all of
   * these are marked, clears the marks.
   */
  selectAll(): void {
    const all = (this.content() ?? []).filter((activity) => this.canSelect(activity));
    this.#mark(all, this.marked().length < all.length);
  }

  protected clearMarks(): void {
    this.#mark(this.marked(), false);
  }

  configMenuItems(): void {
    const activities = this.content() ?? [];
    this.#decisions.keepMarks(activities, this.visibleCards().length);
    this.marked.set(markedOf(activities));
    this.configFab();
  }

  async setActionInsActivities(action: WorkflowAction): Promise<void> {
    const decisions = decisionsFor(this.content() ?? [], action);
    const viewConfig = this.viewConfig();
    if (!decisions.length || !viewConfig) return;
    const comment = await this.unlessOvertaken(this.#decisions.ask(decisions, viewConfig));
    if (comment === undefined) return;

    const readAgain = this.ifStillCurrent(() => void this.#readAgain());
    const successText = this.labelText('submitSuccessMsg');
    const taken = await this.#decisions.send(decisions, comment, successText);
    // After a refusal, read the list again: somebody else may have decided first. After a success,
    // `whenStored` does so.
    if (taken < decisions.length) readAgain();
    void this.#workflow.actualizaNumActivities();
  }

  /** Remembers the scroll position, so that "back" leads from the request's page to its card. */
  protected notePlace(): void {
    this.cards.leave(keyOf(this.tipoAtividade()));
  }

  loadMore(): void {
    this.cards.loadMore();
  }

  #mark(activities: readonly WorkflowActivity[], selected: boolean): void {
    for (const activity of activities) activity.selected = selected;
    this.configMenuItems();
  }

  async #readTypes(model: WorkflowModel): Promise<void> {
    this.loading.set(true);
    this.#failed.error.set(false);
    try {
      const read = firstValueFrom(this.#workflow.getActivityTypesObs(model));
      await this.#showTypes(await this.unlessOvertaken(read));
    } catch (failure) {
      this.#fail(failure);
    }
  }

  /**
   * Reads the steps and activities again after a decision. The cards stay visible meanwhile. If the
   * steps can't be read, shows an error: an empty list would mean that nothing is left to decide.
   */
  async #readAgain(): Promise<void> {
    if (!this.modelo) return;
    const read = this.#workflow.getActivityTypes(this.modelo).catch(nothingIfUnread);
    const types = await this.unlessOvertaken(read);
    if (types) await this.#showTypes(types);
    else this.#fail();
  }

  async #showTypes(types: WorkflowActivityType[]): Promise<void> {
    this.tiposAtividades.set(types);
    // The server no longer lists the chosen type if its last activity has been decided.
    const stored = keyOf(this.#workflow.getSelectedActivityType());
    const type = types.find((type) => keyOf(type) === stored) ?? types.at(0);
    if (type && keyOf(type) === keyOf(this.tipoAtividade())) return this.#readActivities(type);
    if (type) return this.refreshData(type);
    this.#show(undefined);
    this.loading.set(false);
  }

  async #readActivities(type: WorkflowActivityType): Promise<void> {
    const isLatest = this.#reads.begin();
    this.loading.set(!this.content());
    this.#failed.error.set(false);
    this.tipoAtividade.set(type);
    this.#workflow.setSelectedActivityType(type);
    try {
      const activities = await this.unlessOvertaken(this.#workflow.getActivities(type));
      if (isLatest()) this.#show(activities);
    } catch (failure) {
      if (isLatest()) this.#fail(failure);
    }
    if (isLatest()) this.loading.set(false);
  }

  /**
   * Removes the cards, so that nobody decides on an outdated list. The next successful read
   * restores the marks.
   */
  #fail(failure?: unknown): void {
    this.#show(undefined);
    this.#failed.fail(failure);
    this.loading.set(false);
  }

  /** Shows the activities. If they replace a list of the same type, the scroll position stays. */
  #show(activities: WorkflowActivity[] | undefined): void {
    for (const activity of activities ?? []) {
      activity.selected = this.#decisions.isMarked(activity) && offersAction(activity);
    }
    if (activities && this.content()) this.cards.update(() => activities);
    else this.cards.set(activities ?? [], activities && keyOf(this.tipoAtividade()));
    const isOnCard = (activity: WorkflowActivity) => this.#decisions.isMarkedOnCard(activity);
    this.cards.reach((activities ?? []).findLastIndex(isOnCard) + 1);
    this.content.set(activities);
    this.configMenuItems();
  }
}

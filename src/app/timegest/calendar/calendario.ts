import { NgTemplateOutlet } from '@angular/common';
import {
  Component,
  computed,
  effect,
  inject,
  signal,
  viewChild,
  type OnDestroy,
  type OnInit,
  type TemplateRef,
  untracked,
} from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { MatIcon } from '@angular/material/icon';
import { Router } from '@angular/router';
import dayjs from 'dayjs';
import {
  catchError,
  combineLatest,
  debounceTime,
  defer,
  filter,
  firstValueFrom,
  forkJoin,
  from,
  merge,
  of,
  ReplaySubject,
  skip,
  Subscription,
  switchMap,
  take,
  type ObservableInput,
} from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import { nothingIfUnread } from '@core/http/read-reply';
import { injectDialog } from '@core/inject-dialog';
import { Latest } from '@core/latest';
import { whenNewDay } from '@core/left-open';
import { afterTheOthers, nextTurn } from '@core/next-turn';
import { swallowClick } from '@core/presses';
import { GuidedTour } from '@core/tour/tour-step';
import { KelNgCalendar, type TimeEventTypeFilter } from '@framework/calendar/calendar';
import { KelNgCalendarService } from '@framework/calendar/calendar-service';
import type { WorkDayRecord } from '@framework/calendar/state/day-cells';
import { FAB_ADD } from '@framework/frame/fab/fab-service';
import { ScreenSize } from '@framework/frame/screen/screen-size';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { LoadState } from '@framework/screens/load-state';
import { sameEmployee } from '@framework/values/employee-number';
import { TryAgain } from '@framework/screens/try-again';
import { whenStored } from '@framework/screens/when-stored';
import { asText } from '@framework/values/texts';
import { extraWorkKind, gridEvents } from '../events/build-event';
import { EventCore } from '../events/event-core';
import type { EventAction, OpenedEvent } from '../events/event-host';
import {
  recordsOf,
  type CalendarResume,
  type RestCreditRecord,
  type TimeEventRecord,
  type TimeEventsReply,
} from '../events/event-records';
import { EventTemplates } from '../events/event-templates';
import { injectEventTexts } from '../events/event-texts';
import { TimegestEventsService } from '../events/events-service';
import { amountText } from '../events/expense-amount';
import { openHistory } from '@shell/workflow/historic/open-history';
import { creditText } from '../events/rest-texts';
import type { HolidaySwapForm } from '../requests/holidays/holiday-requests';
import { CALENDAR_VIEW, injectRequestDialogs } from '../requests/request-dialogs';
import { REQUEST_KINDS } from '../requests/request-kinds';
import { RestResume } from './rest-resume';
import { calendarOptions, eventTexts, sampleHoliday } from './screen-setup';
import { YearSummary } from './year-summary';

const orNothing = <T>(read: ObservableInput<T>) =>
  from(read).pipe(catchError((failure) => of(nothingIfUnread(failure))));

/** The selected employee's calendar, where the user also starts time requests. */
@Component({
  selector: 'app-calendario',
  imports: [
    EventTemplates,
    KelNgCalendar,
    LoadState,
    MatIcon,
    NgTemplateOutlet,
    TryAgain,
    YearSummary,
  ],
  templateUrl: './calendario.html',
  styleUrl: './calendario.scss',
})
export class Calendario
  extends EmployeeViewBase<TimeEventsReply | undefined>
  implements OnInit, OnDestroy
{
  readonly #config = inject(ConfigService);
  readonly #screen = inject(ScreenSize);
  readonly #toolbar = inject(ToolbarService);
  readonly #router = inject(Router);
  readonly #tour = inject(GuidedTour);
  readonly #calendar = inject(KelNgCalendarService);
  readonly #events = inject(TimegestEventsService);
  readonly #dialogs = injectDialog();
  readonly #requestDialogs = injectRequestDialogs();
  readonly #eventTexts = injectEventTexts();
  readonly #label = (key: string) => this.labelText(key);
  readonly #core = new EventCore({
    readers: this.#events,
    employee: () => this.colaboradorSelected(),
    templates: () => this.templates(),
    viewConfig: () => this.viewConfig(),
    pendingLabel: () => this.labelText('labelPending'),
    swapLabel: () => this.texts().swap,
    close: () => this.#dialogs.closeAll(),
  });

  readonly templates = viewChild.required(EventTemplates);
  readonly filtros = signal<TimeEventTypeFilter[]>([]);
  readonly filtrosLoaded = signal(false);
  /** "" while it is loading, and if loading has failed. */
  readonly resumos = signal<CalendarResume | ''>('');
  /** Requests can only be added if the server knows the selected person as an employee. */
  readonly hasAddEvents = signal(false);
  readonly loading = signal(false);
  allDays: TimeEventRecord[] = [];

  /**
   * True if the user selected days before the floating button was visible. The button's menu then
   * opens as soon as the button shows.
   */
  readonly #wantsMenu = signal(false);
  readonly #readFailed = signal({ events: false, check: false, summary: false, balance: false });
  readonly #viewRead = new ReplaySubject<void>(1);
  readonly #languages = toObservable(computed(() => this.#config.getLanguage()));
  readonly #touring = toObservable(this.#tour.inProgress);
  readonly #streams = new Subscription();
  readonly #restReads = new Latest();
  #load = new Subscription();
  #check = new Subscription();
  #summary = new Subscription();
  #hasFilters = false;

  protected readonly isApp = this.#config.isAppMobile();
  protected readonly filterLists = computed(() => (this.filtrosLoaded() ? [this.filtros()] : []));
  protected readonly hasSummary = computed(() => !this.#readFailed().summary);
  protected readonly isIncomplete = computed(() =>
    Object.values(this.#readFailed()).includes(true),
  );
  protected readonly texts = ownTexts({
    pt: {
      readFailed: 'Não foi possível carregar tudo: podem faltar eventos ou saldos.',
      swap: 'Substituir Férias',
      sampleHoliday: 'Férias(Ficticias)',
    },
    en: {
      readFailed: 'Not everything could be loaded: events or balances may be missing.',
      swap: 'Swap holidays',
      sampleHoliday: 'Holidays (sample)',
    },
  });

  constructor() {
    super();
    this.viewName.set(CALENDAR_VIEW);
    whenStored(() => this.#readAll());
    whenNewDay(() => {
      const shown = this.#calendar.getStartDate();
      this.#calendar.followToday();
      // The user may be in the middle of a click, which was for a day of the former period.
      if (!shown.isSame(this.#calendar.getStartDate())) swallowClick();
      this.refreshAll();
    });
    effect(() => {
      if (!this.#wantsMenu() || !this.isFabVisible()) return;
      untracked(() => this.#wantsMenu.set(false));
      // Wait until the button is rendered.
      nextTurn(() => this.#calendar.getDtsSelectedItems().length && this.abrirFab());
    });
  }

  /**
   * Unlike the base class, this screen keeps its view when another employee is selected. Its data
   * loads in parallel with the view.
   */
  override ngOnInit(): void {
    this.colabService.setWfProc('PAY_TG_CALENDAR');
    this.#useDefaultMode();
    this.#calendar.followToday();
    void this.start();
  }

  /** Only at the first visit: after that, the calendar stays in the mode that the user has chosen. */
  #useDefaultMode(): void {
    const defaultMode = asText(this.#config.getConfigValue('calendarDefaultMode'));
    const isNew = defaultMode !== this.#calendar.calendarOptions().defaultMode;
    // A narrow screen only has the month, and would read the events twice.
    if (!isNew || !this.#screen.isWide() || !['M', 'W', 'Y'].includes(defaultMode)) return;
    this.#calendar.setCalendarOptions({ defaultMode });
    this.#calendar.init();
  }

  override start(): Promise<void> {
    const started = super.start();
    this.#readAll();
    return started;
  }

  override ngOnDestroy(): void {
    super.ngOnDestroy();
    for (const group of [this.#streams, this.#load, this.#check, this.#summary]) {
      group.unsubscribe();
    }
    this.#calendar.resetAllEvents();
    this.setNoWorkDays();
    this.setWorkDays();
  }

  override beforeGetView(): void {
    super.beforeGetView();
    this.colaboradorSelected.set(this.colabService.getSelectedOrOwn());
    this.paramValues = [this.colaboradorSelected()];
  }

  override afterGetView(): void {
    this.#calendar.setCalendarOptions(calendarOptions(this.#label));
    this.#toolbar.setHeaderTitle(this.labelText('Titulo'));
    this.#toolbar.setHeaderLocation({
      name: this.labelText('N2'),
      route: this.#router.url,
      group: CALENDAR_VIEW,
      order: 1,
    });
    this.subscriptions();
    this.#viewRead.next();
  }

  subscriptions(): void {
    const follow = () => {
      const employee = this.colabService.getSelectedOrOwn();
      if (!sameEmployee(employee, this.colaboradorSelected())) this.colabChange(employee);
    };
    this.selectedColabSub = this.colabService.getSelectedColaborador().subscribe(follow);
    follow();

    const moves = merge(
      this.#toolbar.getContentScrollChange(),
      this.#toolbar.getLeftSideNavToggle(),
      this.#toolbar.getRightSideNavToggle(),
    );
    this.#streams.add(moves.pipe(debounceTime(300)).subscribe(() => this.updateDtsContainer()));
    this.#streams.add(this.#languages.pipe(skip(1)).subscribe(() => this.#calendar.init()));
    if (!this.#tour.inProgress()) return;
    const ended = this.#touring.pipe(
      filter((isOn) => !isOn),
      take(1),
    );
    this.#streams.add(
      ended.subscribe(() => {
        this.#dialogs.closeAll();
        this.refreshEvents();
      }),
    );
  }

  /** Removes the previous employee's data at once, before that of the new one has loaded. */
  colabChange(employee: string): void {
    this.colaboradorSelected.set(employee);
    this.#calendar.clearEvents();
    this.#calendar.clearSelection();
    this.setNoWorkDays();
    this.setWorkDays();
    this.refreshAll();
  }

  /** For another year or employee, or a new day: renders the days at once, and reloads all data. */
  refreshAll(): void {
    this.#calendar.rebuild();
    this.#readAll();
  }

  /** For another period: renders its days at once, and reloads the events. */
  refreshEventsUnsub(): void {
    this.#calendar.rebuild();
    this.refreshEvents();
  }

  /** Loads the summary, the events and the employee check in parallel. */
  #readAll(): void {
    this.getResumos();
    this.refreshEvents();
  }

  /** Loads the summary. The screen isn't shown until the first summary has arrived or failed. */
  getResumos(): void {
    this.#summary.unsubscribe();
    this.resumos.set('');
    const read = orNothing(this.#events.watchResumos(this.colaboradorSelected()));
    this.#summary = combineLatest([read, this.#viewRead]).subscribe(([resume]) => {
      this.#mark({ summary: !resume, balance: !!resume?.incomplete });
      this.resumos.set(resume ? { ...resume } : '');
      if (!this.loaded()) super.afterGetView();
    });
  }

  /** Loads events, rest days and work days, and renders them when all reads have ended. */
  refreshEvents(): void {
    const employee = this.colaboradorSelected();
    const enabled = this.#events.getEnabledEvents();
    this.#load.unsubscribe();
    this.loading.set(true);
    this.#calendar.activateLoader();
    this.#load = forkJoin([
      orNothing(from(enabled).pipe(switchMap(() => this.#events.getEventos(employee)))),
      orNothing(this.#events.checkNoWorkDay(employee)),
      orNothing(this.#events.checkWorkDay(employee)),
      this.#prepareFilters(enabled),
    ]).subscribe(([content, noWorkDays, workDays]) => {
      this.#mark({ events: !content || !noWorkDays || !workDays });
      this.content.set(content);
      this.loadAllDays();
      this.setNoWorkDays(noWorkDays);
      this.setWorkDays(workDays);
      this.buildTimegestEvents();
      this.configFab();
    });
    this.afterRefresh();
  }

  /**
   * Checks that the selected person is an employee. Until then the floating button stays hidden.
   */
  afterRefresh(): void {
    this.hasAddEvents.set(false);
    this.#check.unsubscribe();
    const read = defer(() => this.colabService.checkColaborador()).pipe(afterTheOthers());
    this.#check = orNothing(read).subscribe((isEmployee) => {
      this.#mark({ check: isEmployee === undefined });
      this.hasAddEvents.set(!!isEmployee);
    });
  }

  loadAllDays(): TimeEventRecord[] {
    return (this.allDays = recordsOf(this.content() ?? {}));
  }

  setNoWorkDays(list?: WorkDayRecord[]): void {
    this.#calendar.setNoWorkDays(list);
  }

  setWorkDays(list?: WorkDayRecord[]): void {
    this.#calendar.setWorkDays(list);
  }

  buildTimegestEvents(): void {
    const texts = eventTexts(this.#label, this.#eventTexts().rejected);
    const events = this.allDays.flatMap((one) =>
      gridEvents(one, this.colaboradorSelected(), texts),
    );
    if (this.#tour.inProgress()) events.push(sampleHoliday(dayjs(), this.texts().sampleHoliday));
    this.#calendar.clearEvents();
    for (const event of events) this.#calendar.addEvent(event);
    this.#calendar.refreshCalendarData();
    this.loading.set(false);
  }

  override configFab(): void {
    this.configMenuItems();
  }

  configMenuItems(): void {
    const items = REQUEST_KINDS.filter(([key]) => this.isVisible(key)).map(([key, template]) => ({
      label: this.getLabel(key),
      elem: this.templates().requests()[template](),
    }));
    if (!items.length) return this.resetFab();
    this.fabService.take(this, {
      ...FAB_ADD,
      name: this.getLabel('fab') || FAB_ADD.name,
      visible: 'isFabVisible',
      menu: { items, choose: 'openGenericDialog', disabled: 'defaultDisableMenuItemFunction' },
    });
  }

  isFabVisible(): boolean {
    return this.isVisible('fab') && this.hasAddEvents() && this.loaded() && !this.loading();
  }

  defaultDisableMenuItemFunction(): boolean {
    return false;
  }

  abrirFab(): void {
    if (this.isFabVisible()) this.#toolbar.openFabMenu();
    else this.#wantsMenu.set(true);
  }

  async openGenericDialog(template: TemplateRef<unknown>): Promise<void> {
    const days = this.#calendar.getDtsSelectedItems();
    const request = this.#requestDialogs.request(template, days, this.viewConfig());
    const saved = await this.unlessOvertaken(request);
    // Closing the dialog has focused the floating button. Focus the grid instead if the user has
    // selected days there, or if the reload after a save is about to hide the button.
    if (saved || days.length) this.#calendar.dtsSelectContainer?.focus();
    if (saved) this.#calendar.clearSelection();
  }

  getDetalheEventos(event: OpenedEvent) {
    return this.#core.detailOf(event);
  }

  getEventActions(event: OpenedEvent) {
    return this.#core.actionsOf(event, (...chosen) => this.openActionDialog(...chosen));
  }

  async openActionDialog(event: OpenedEvent, action: EventAction): Promise<void> {
    await (await this.#core.actions()).run(event, action);
  }

  openHistory(process: unknown): void {
    openHistory(this.#dialogs, process, this.viewConfig());
  }

  async openResumoRest(): Promise<void> {
    const isLatest = this.#restReads.begin();
    const employee = this.colaboradorSelected();
    const read = this.#events.getRestUnused(employee).catch(nothingIfUnread);
    const resumo = await this.unlessOvertaken(read);
    if (!resumo || !isLatest() || !sameEmployee(employee, this.colaboradorSelected())) return;
    this.#dialogs.open(RestResume, { data: { resumo } });
  }

  updateDtsContainer(): void {
    this.#calendar.updateDtsSelectContainer();
    window.dispatchEvent(new Event('resize'));
  }

  /**
   * Loads everything again. The clicked button disappears with its message, so the focus moves on
   * to the grid.
   */
  protected readAgain(pressed: boolean): void {
    this.#mark({ events: false, check: false, summary: false, balance: false });
    if (pressed) this.#calendar.dtsSelectContainer?.focus();
    this.#readAll();
  }

  /** Leaves out `configFab`: the floating button is set up once the events have loaded. */
  protected override showView(): void {
    this.afterGetView();
  }

  /**
   * If the parameter with the kinds of event can't be read, the calendar shows without filters, and
   * the next load tries again.
   */
  async #prepareFilters(enabled: Promise<string>): Promise<void> {
    const ready = Promise.all([enabled.catch(nothingIfUnread), firstValueFrom(this.#viewRead)]);
    const [codes] = await this.unlessOvertaken(ready);
    if (codes !== undefined && !this.#hasFilters) {
      this.#hasFilters = true;
      const filters = await this.#events.getEventTypes(this.viewConfig());
      this.#calendar.resetAllEvents();
      this.filtros.set(filters.filter(({ ref }) => this.isVisible(`filter${ref}`)));
    }
    this.filtrosLoaded.set(true);
  }

  #mark(reads: Record<string, boolean>): void {
    this.#readFailed.update((former) => ({ ...former, ...reads }));
  }

  // Public API: organisations' own screens use these.

  getAllDays(): TimeEventRecord[] {
    return this.allDays;
  }

  async trocarFerias(form: HolidaySwapForm): Promise<void> {
    await (await this.#core.actions()).swapHolidays(form);
  }

  getCredit(record: RestCreditRecord): string {
    return creditText(record);
  }

  getExtraworkType(letter: unknown): string {
    return this.labelText(`filter${extraWorkKind(letter).ref}`);
  }

  getExpensesType({ businessData }: OpenedEvent): string {
    return asText(businessData?.['PaymentType']);
  }

  getExpensesAmount({ businessData }: OpenedEvent): string {
    return amountText(businessData);
  }

  onDialogClose(result: unknown): void {
    if (result) this.#readAll();
  }

  refreshResumo(): void {
    this.getResumos();
  }

  afterGet(): void {
    this.getResumos();
    this.afterRefresh();
  }
}

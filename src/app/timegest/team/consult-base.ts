import { moveItemInArray } from '@angular/cdk/drag-drop';
import {
  computed,
  Directive,
  inject,
  input,
  model,
  signal,
  viewChild,
  type OnDestroy,
} from '@angular/core';
import { Router } from '@angular/router';
import dayjs, { type Dayjs } from 'dayjs';
import { firstValueFrom, Subject, takeUntil, type Observable } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { ConfigService } from '@core/config/config-service';
import { HttpApiService } from '@core/http/http-api-service';
import type { ServerRow } from '@core/http/read-reply';
import { Latest } from '@core/latest';
import { KelNgDateService } from '@framework/dates/date-service';
import { FAB_ADD, type FabMenuItem } from '@framework/frame/fab/fab-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { ViewBase } from '@framework/screens/bases/view-base';
import { whenStored } from '@framework/screens/when-stored';
import { employeeKey, joinEmployees, sameEmployee } from '@framework/values/employee-number';
import { asText } from '@framework/values/texts';
import type { TimeEventRecord } from '../events/event-records';
import { PeopleGrid, type GridPlace, type RowMove } from '../planner/people-grid';
import {
  daysOf,
  injectCalendarLocale,
  movedTo,
  periodOf,
  stepped,
  yearsAround,
  type DayList,
  type Direction,
  type PeriodMode,
} from '../planner/periods';
import { injectBulkAction } from './bulk-action';
import { getEventDesc } from './consult-codes';
import {
  plansAvailability,
  type BulkEventAction,
  type ConsultEventsReply,
  type EventsConsultType,
  type TeamMemberRow,
} from './consult-records';
import { HuxNgEventsService, monthsOf } from './consult-service';
import { isReadable, noWorkDaysIn, placeEvents, type EmployeeDayEvents } from './day-events';
import { EmployeeDay, type ConsultView } from './employee-day';

interface OpenDialog {
  afterClosed(): Observable<unknown>;
}

/** Days are "YYYYMMDD". */
export type OpenEventsDialog = (
  records: TimeEventRecord[],
  day: string,
  employee: string,
  consult: HuxNgEventsBase,
) => OpenDialog;

/** Both days are empty when none was selected. */
export type OpenAddDialog = (
  first: string,
  last: string,
  consult: HuxNgEventsBase,
  type: EventsConsultType,
) => OpenDialog;

/**
 * The entries of the download menu: view key and export mode. The menu returns an entry's index.
 */
const DOWNLOADS = [
  ['downloadImagem', 'png'],
  ['downloadPdf', 'pdf'],
  ['downloadExcel', 'xlsx'],
] as const;

/** The base of the screens with the events of a group of employees. Subclasses add the layout. */
@Directive()
export abstract class HuxNgEventsBase extends ViewBase implements OnDestroy {
  readonly mode = model<PeriodMode>('W');
  /** The employee whose team is shown. Empty for the signed-in user. */
  readonly cadNre = input<string | undefined>('');
  readonly type = input<EventsConsultType>('F');
  readonly openEventsDialog = input<OpenEventsDialog>();
  readonly openAddDialog = input<OpenAddDialog>();
  readonly selection = input(false);
  /** The label of this screen's breadcrumb, if it needs one. */
  readonly location = input<string>();

  readonly #service = inject(HuxNgEventsService);
  readonly #auth = inject(AuthService);
  readonly #config = inject(ConfigService);
  readonly #toolbar = inject(ToolbarService);
  readonly #router = inject(Router);
  readonly #locale = injectCalendarLocale();
  readonly #bulkAction = injectBulkAction();
  protected readonly httpServer = inject(HttpApiService).getHttpServer();

  readonly employee = signal('');
  /** Employee numbers, in the order of the rows. */
  readonly rows = signal<string[]>([]);
  /** The employees that the search field last loaded. "Add all" adds them as rows. */
  readonly acUsers = signal<TeamMemberRow[]>([]);
  readonly codes = signal<string[]>([]);
  readonly switchedOn = signal<ReadonlySet<string>>(new Set());
  readonly dayMaps = signal<ReadonlyMap<string, EmployeeDayEvents>>(new Map());
  readonly noWorkDays = signal<ServerRow>({});
  /** A day of the visible period. Each load sets it to the last instant of that period. */
  readonly date = signal(dayjs());
  readonly week = signal<DayList>({ days: [], dates: [] });
  readonly months = computed(() => monthsOf(this.date(), this.#locale()));
  readonly years = signal<number[]>([]);
  readonly loading = signal(false);
  /** The latest load failed, so an empty grid does not mean that nobody is away. */
  readonly unread = signal(false);
  readonly menuItems = signal<FabMenuItem[]>([]);
  exportMode?: (typeof DOWNLOADS)[number][1];

  readonly canAddAll = computed(() => !this.loading() && this.acUsers().length > 0);
  readonly #found = computed(
    () => new Map(this.acUsers().map((row) => [employeeKey(row.CAD_NRE_EMPLOYEE), row])),
  );
  readonly view = computed<ConsultView>(() => ({
    type: this.type(),
    mode: this.mode(),
    codes: this.codes(),
    switchedOn: this.switchedOn(),
    label: (key) => this.labelText(key),
  }));

  private readonly grid = viewChild(PeopleGrid);
  readonly #stored = whenStored(() => void this.get());
  readonly #loads = new Latest();
  readonly #menus = new Latest();
  readonly #loadEnded = new Subject<void>();
  readonly #destroyed = new Subject<void>();
  /**
   * Whether the event codes and the team could be loaded. `null` if the next load must try again.
   */
  #prepared: Promise<boolean> | null = null;
  #isOpeningEvents = false;

  constructor() {
    super();
    this.viewName.set('FenwaHuxNgEvents');
  }

  ngOnDestroy(): void {
    this.#loads.drop();
    this.#menus.drop();
    this.#loadEnded.next();
    this.#destroyed.next();
    // Otherwise an availability form that is opened elsewhere would be saved for these employees.
    this.#service.setTeamMembersSel([]);
  }

  override beforeGetView(): void {
    this.employee.set(asText(this.cadNre() || this.#auth.getAuthUser().userCode));
    this.#service.setType(this.type());
    // Loads the event codes and the team in parallel with the view.
    this.#prepared = this.#prepare();
    this.date.set(dayjs());
    this.years.set(yearsAround(this.date()));
    this.#makeWeek();
  }

  override setConfigurations(): void {
    const name = this.location();
    const crumb = { name, route: this.#router.url, group: this.viewName(), order: 2 };
    if (name) this.#toolbar.setHeaderLocation(crumb);
    void this.get();
  }

  /**
   * Loads the period for all rows. With `added`, also adds that employee's row, and keeps the other
   * rows' events visible while loading.
   */
  async get(added?: string): Promise<void> {
    const isLatest = this.#loads.begin();
    this.#loadEnded.next();
    this.loading.set(true);
    this.unread.set(false);
    const period = this.#period();
    this.date.set(period[1]);
    if (added) {
      this.#append(added);
    } else {
      this.dayMaps.set(new Map());
      this.noWorkDays.set({});
    }

    const isPrepared = await this.#whenPrepared();
    const read = () => this.#read(period);
    const reply = isPrepared && isLatest() ? await this.#stored.latest(read) : undefined;
    if (!isLatest()) return;
    if (!isPrepared) this.#prepared = null;
    if (isReadable(reply)) {
      if (added) this.#append(added);
      this.#place(reply, period);
    } else {
      this.unread.set(true);
    }
    this.loading.set(false);
    this.loaded.set(true);
  }

  /** Loads the period again, and also the bulk actions if this is a manager's view ("GE"). */
  reload(): void {
    void this.get();
    if (this.type() === 'GE') this.configFab();
  }

  update(direction?: Direction): void {
    this.#goTo(stepped(this.date(), this.mode(), direction));
  }

  /** January is 0. Without a month, back to today. */
  setMonth(month?: number): void {
    this.#moveTo('month', month);
  }

  setYear(year?: number): void {
    this.#moveTo('year', year);
  }

  toggleType(code: string): void {
    const codes = new Set(this.switchedOn());
    if (!codes.delete(code)) codes.add(code);
    this.switchedOn.set(codes);
  }

  add(employee: string): void {
    if (!employee) return;
    this.grid()?.focusRowOf(employee);
    if (!this.#isShown(employee)) void this.get(employee);
  }

  addAll(): void {
    if (!this.canAddAll()) return;
    const found = this.acUsers().map((row) => asText(row.CAD_NRE_EMPLOYEE));
    this.rows.update((rows) => joinEmployees(rows, found));
    void this.get();
  }

  /** Removes the row at `index`, or all rows if it is missing. */
  remove(index?: number): void {
    this.rows.update((rows) => (index === undefined ? [] : rows.filter((_, at) => at !== index)));
  }

  drop({ previousIndex, currentIndex }: RowMove): void {
    const rows = [...this.rows()];
    moveItemInArray(rows, previousIndex, currentIndex);
    this.rows.set(rows);
  }

  /** Opens the events for a click on a `Strip`: `recordsBehind` decides which ones. */
  openEventsList(employee: string, day: string, code: string): void {
    const open = this.openEventsDialog();
    const events = new EmployeeDay(this.dayMaps().get(employee), day, this.view());
    const records = events.recordsBehind(code);
    if (!open || !records.length || this.#isOpeningEvents) return;
    const dialog = open(records, day, employee, this);
    this.#isOpeningEvents = true;
    this.#whenClosed(dialog, () => (this.#isOpeningEvents = false));
  }

  onSelectEnd(cells: GridPlace[]): void {
    if (cells.length && !this.#isOpeningEvents && plansAvailability(this.type())) {
      this.create(cells);
    }
  }

  /** Opens the availability dialog for the people and days of these cells. */
  create(cells: GridPlace[] = []): void {
    const days = [...new Set(cells.map(({ date }) => date))];
    const employees = [...new Set(cells.map(({ user }) => user))];
    this.#service.setTeamMembersSel(
      employees.map((employee) => ({
        CAD_NRE_EMPLOYEE: employee,
        CAD_NRE_EMPLOYEE_NOME_COMP: this.nameOf(employee),
      })),
    );
    const dialog = this.openAddDialog()?.(days[0] ?? '', days.at(-1) ?? '', this, this.type());
    if (dialog) this.#whenClosed(dialog);
  }

  onDialogClose(result: unknown): void {
    if (result && !this.loading()) void this.get();
  }

  override configFab(): void {
    this.resetFab();
    this.menuItems.set([]);
    const type = this.type();
    if (type === 'GE') {
      void this.#offerBulkActions();
    } else if (type === 'F' && !this.#config.isAppMobile()) {
      const entries = DOWNLOADS.flatMap(([key], elem) =>
        this.isVisible(key) ? { label: this.getLabel(key), elem } : [],
      );
      this.#offer('file_download', entries);
    } else if (plansAvailability(type) && this.openAddDialog()) {
      this.fabService.take(this, { ...FAB_ADD, visible: 'isFabVisible', click: 'create' });
    }
  }

  isFabVisible(): boolean {
    const { length } = this.rows();
    const isComplete = length > 0 && this.dayMaps().size === length;
    const hasUse = this.menuItems().length > 0 || !!this.openAddDialog();
    return this.isVisible('fab') && this.loaded() && !this.loading() && isComplete && hasUse;
  }

  fabMenu(element: BulkEventAction | number): void {
    if (typeof element === 'object') return void this.#run(element);
    this.exportMode = DOWNLOADS[element][1];
    this.download();
  }

  /** Override this to export the layout in the format `exportMode`. The week has no export. */
  download(): void {}

  nameOf(employee: string): string {
    const found = this.#found().get(employeeKey(employee));
    return this.dayMaps().get(employee)?.Name || (found?.CAD_NRE_EMPLOYEE_NOME_COMP ?? '');
  }

  async #prepare(): Promise<boolean> {
    const [hasCodes, hasTeam] = await Promise.all([this.#service.init(), this.#readTeam()]);
    return hasCodes && hasTeam;
  }

  #whenPrepared(): Promise<boolean> {
    return (this.#prepared ??= this.#prepare());
  }

  /**
   * Loads the team into the rows. After a failed read the user may have added rows: these stay, and
   * the team is not loaded again.
   */
  async #readTeam(): Promise<boolean> {
    if (this.rows().length) return true;
    const request = this.#service.getTeam(this.employee(), this.type());
    const team = await valueOf(request, this.#destroyed);
    if (!team) return false;
    const gathered = this.rows();
    this.rows.set(team);
    gathered.forEach((employee) => this.#append(employee));
    return true;
  }

  #read(period: Dayjs[]): Promise<ConsultEventsReply | undefined> {
    const [first, last] = period.map((day) => KelNgDateService.getDateStr(day));
    // To the server an empty list means everybody.
    const employees = this.rows().length ? this.rows() : [this.employee()];
    const request = plansAvailability(this.type())
      ? this.#service.getDisponEvents(first, last, employees)
      : this.#service.getPublicEvents(first, last, employees);
    return valueOf(request, this.#loadEnded);
  }

  #place(reply: ConsultEventsReply, [first, last]: Dayjs[]): void {
    const isPublic = this.type() === 'F';
    if (!this.codes().length) {
      const codes = [...new Set(this.#service.getEvents())];
      this.codes.set(codes.filter((code) => this.isVisible(getEventDesc(code))));
    }
    this.switchedOn.set(new Set(this.codes().filter((code) => code !== 'SCH' || isPublic)));
    this.noWorkDays.set(noWorkDaysIn(reply, this.employee()));
    const placing = {
      codes: [...new Set([...this.codes(), ...(isPublic ? ['SCH'] : [])])],
      period: [first.format('YYYYMMDD'), last.format('YYYYMMDD')] as const,
      keepsMidnight: isPublic && this.mode() === 'Y',
    };
    const parts = new Map(Object.entries(reply).map(([one, part]) => [employeeKey(one), part]));
    const placed = (one: string) => placeEvents(parts.get(employeeKey(one)), placing);
    this.dayMaps.set(new Map(this.rows().map((one) => [one, placed(one)])));
  }

  #isShown(employee: string): boolean {
    return this.rows().some((one) => sameEmployee(one, employee));
  }

  #append(employee: string): void {
    if (!this.#isShown(employee)) this.rows.update((rows) => [...rows, employee]);
  }

  #period(mode = this.mode()): [Dayjs, Dayjs] {
    return periodOf(this.date(), mode, this.#locale().firstWeekday);
  }

  #moveTo(unit: 'month' | 'year', value?: number): void {
    if (value === undefined) return this.#goTo(dayjs());
    this.#goTo(movedTo(this.date(), unit, value, this.mode(), this.#locale().firstWeekday));
  }

  #goTo(date: Dayjs): void {
    this.date.set(date);
    if (this.mode() === 'W') this.#makeWeek();
    this.reload();
  }

  #makeWeek(): void {
    this.week.set(daysOf(this.#period('W')));
  }

  #whenClosed(dialog: OpenDialog, first?: () => void): void {
    dialog
      .afterClosed()
      .pipe(takeUntil(this.#destroyed))
      .subscribe((result) => {
        first?.();
        this.onDialogClose(result);
      });
  }

  #offer(icon: string, items: FabMenuItem[]): void {
    this.menuItems.set(items);
    this.fabService.take(this, {
      name: this.getLabel('fab'),
      icon,
      visible: 'isFabVisible',
      menu: { items, choose: 'fabMenu' },
    });
  }

  async #offerBulkActions(): Promise<void> {
    const isLatest = this.#menus.begin();
    if (!(await this.#whenPrepared()) || !isLatest()) return;
    const request = this.#service.getAllEventsAction(this.date(), this.rows(), this.mode());
    const actions = (await valueOf(request, this.#destroyed)) ?? [];
    const entries = actions.map((elem) => ({ label: elem.label, elem }));
    if (isLatest()) this.#offer('swap_horiz', entries);
  }

  async #run(action: BulkEventAction): Promise<void> {
    const [employees, period] = [this.rows(), this.#period()];
    if (!action.action || !employees.length) return;
    if (!(await this.unlessOvertaken(this.#bulkAction.confirm(action, this)))) return;
    this.loading.set(true);
    await this.unlessOvertaken(this.#bulkAction.send(action, employees, period));
    this.reload();
  }

  // Public API: organisations' own screens use these.

  showMonth(): void {
    this.mode.set('M');
    this.setMonth();
  }

  showYear(): void {
    this.mode.set('Y');
    this.setYear();
  }

  showMode(): string {
    if (this.mode() === 'W') return '';
    return this.labelText(this.mode() === 'Y' ? 'yearBtn' : 'monthBtn').toUpperCase();
  }
}

/** The value of a read. `undefined` if the read has failed, or if `ended` has cancelled it. */
function valueOf<T>(request: Observable<T>, ended: Observable<void>): Promise<T | undefined> {
  return firstValueFrom(request.pipe(takeUntil(ended)), { defaultValue: undefined });
}

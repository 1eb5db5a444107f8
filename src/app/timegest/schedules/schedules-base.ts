import { moveItemInArray } from '@angular/cdk/drag-drop';
import {
  computed,
  DestroyRef,
  Directive,
  inject,
  input,
  signal,
  viewChild,
  type TemplateRef,
} from '@angular/core';
import { FormControl } from '@angular/forms';
import { Router } from '@angular/router';
import dayjs from 'dayjs';
import {
  delayWhen,
  finalize,
  firstValueFrom,
  forkJoin,
  map,
  merge,
  of,
  ReplaySubject,
  shareReplay,
  Subject,
  takeUntil,
  tap,
  catchError,
  type Observable,
  type Subscription,
} from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { AuthzService } from '@core/authz/authz-service';
import { HttpApiService } from '@core/http/http-api-service';
import { nothingIfUnread } from '@core/http/read-reply';
import { injectDialog } from '@core/inject-dialog';
import { EventDetail } from '@framework/calendar/dialogs/event-detail';
import type { ConfigAuto, ConfigSelect } from '@framework/fields/field/field-config';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { whenStored } from '@framework/screens/when-stored';
import { joinEmployees, partOf, sameEmployee } from '@framework/values/employee-number';
import { fieldOf } from '@framework/values/field-of';
import { newCodes } from '@framework/fields/control-binding';
import { asText, filterByText } from '@framework/values/texts';
import type { ViewConfig } from '@framework/view-config/view-config';
import { compactDay } from '../markings/server-day';
import type { FiltersDrawer } from '../planner/filters-drawer';
import { PeopleGrid, type RowMove } from '../planner/people-grid';
import type { ScheduleRecord } from '../requests/schedule-swap/schedule-swap-request';
import { dayEvent } from './change/day-event';
import { filterConfigs } from './filter-configs';
import { cellOf, holidaysOf, rowsOf, type RowsBy } from './schedule-cells';
import {
  scheduleKey,
  usersIn,
  type ScheduleRow,
  type ScheduleRows,
  type ScheduleUser,
} from './schedule-records';
import { SchedulesPeriodBase } from './schedules-period-base';
import { HuxNgSchedulesService } from './schedules-service';

const PLANS_SHIFTS = 'PAY_TG_ASS_SCH_PLANOS_TURNO_ACCESS';

/**
 * The base of the schedule screens: a row for each employee or each schedule, over a period. It has
 * the filters, the reads and the details of a day.
 */
@Directive()
export abstract class HuxNgSchedulesBase extends SchedulesPeriodBase {
  readonly #authz = inject(AuthzService);
  readonly #router = inject(Router);
  protected readonly service = inject(HuxNgSchedulesService);
  protected readonly toolbar = inject(ToolbarService);
  protected readonly dialog = injectDialog();

  readonly by = input<RowsBy>('User');
  /** The label of this screen's breadcrumb, if it needs one. */
  readonly byLocation = input<string>();
  /** Days may be selected, to plan shifts. */
  readonly selection = input(false);

  readonly user = asText(inject(AuthService).getAuthUser().userCode);
  readonly httpServer = inject(HttpApiService).getHttpServer();
  readonly hasSelectAccess = signal(false);
  /** The rows' keys, in the order shown. */
  readonly items = signal<string[]>([]);
  /** The data of the rows, by row key. `undefined` while all rows are being loaded again. */
  readonly schedules = signal<ScheduleRows | undefined>(undefined);
  /** The signed-in user's own days. The public holidays are taken from them. */
  readonly noWorkDays = signal<ScheduleRow | undefined>(undefined);
  /** The full list of the person field, before its text filter. "Add all" adds these employees. */
  readonly acUsersSchedules = signal<ScheduleRows>({});
  readonly acUsers = computed(() => Object.keys(this.acUsersSchedules()));
  readonly openRows = signal<string[]>([]);
  readonly holidays = computed(() => holidaysOf(this.noWorkDays()));

  readonly #reads = signal(0);
  readonly #daysReadFailed = signal(false);
  readonly #teamReadFailed = signal(false);
  readonly loading = computed(() => this.#reads() > 0);
  /** The schedules or the team could not be read. */
  readonly unread = computed(
    () => !this.loading() && (this.#daysReadFailed() || this.#teamReadFailed()),
  );
  readonly canAddAll = computed(() => !this.loading() && this.acUsers().length > 0);
  readonly isEmpty = computed(() => !this.loading() && !this.unread() && !this.items().length);

  readonly rows = computed(() => rowsOf(this.items(), this.schedules(), this.httpServer));
  readonly cellsOf = (key: string) => {
    const { dates } = this.mode() === 'W' ? this.daysInWeek() : this.daysInMonth();
    const days = this.schedules()?.[key]?.InfoSchedule;
    return dates.map((date) => cellOf(days?.[date], this.by()));
  };

  readonly typeScheduleControl = new FormControl<DomainValue | null>(new DomainValue());
  readonly scheduleControl = new FormControl<ScheduleRecord | string | null>('');
  readonly userControl = new FormControl<ScheduleUser | string | null>('');
  typeScheduleConfig: ConfigSelect = {};
  scheduleConfig: ConfigAuto = {};
  userConfig: ConfigAuto = {};

  private readonly grid = viewChild(PeopleGrid);
  protected readonly scheduleDetail = viewChild.required<TemplateRef<unknown>>('scheduleDetail');

  readonly #viewRead = new ReplaySubject<void>(1);
  /** Cancels the loading of schedule rows. */
  readonly #overtaken = new Subject<void>();
  /** Every schedule that has been a row, by row key, so that its row can be loaded again. */
  readonly #scheduleOfRow = new Map<string, ScheduleRecord>();
  #peopleRead?: Subscription;
  #teamRead?: Subscription;
  #everybody?: { key: string; rows: Observable<ScheduleRows> };
  #firstLoad = true;

  constructor() {
    super();
    this.viewName.set(`${this.viewService.getAppName()}Schedules`);
    whenStored(() => {
      this.#everybody = undefined;
      this.reload();
    });
    inject(DestroyRef).onDestroy(() => this.#dropReads());
  }

  /**
   * Requests the right to plan shifts and the first data in parallel with the view. The data only
   * shows once the view has loaded.
   */
  override async getViewConfig(): Promise<ViewConfig | undefined> {
    const rights = firstValueFrom(this.#authz.getAuthz([PLANS_SHIFTS]));
    const reading = super.getViewConfig();
    this.#dropReads();
    if (this.by() === 'User') this.#readTeam();
    else this.get();
    const [view] = await Promise.all([reading, rights]);
    this.hasSelectAccess.set(this.#authz.hasAccess(PLANS_SHIFTS));
    return view;
  }

  override afterGetView(): void {
    Object.assign(this, filterConfigs(this, this.service));
    newCodes(this.typeScheduleControl, (type) => type?.value).subscribe(() => this.#showType());
    newCodes(this.scheduleControl, scheduleKey).subscribe(() => this.#showSchedule());
    this.userControl.valueChanges.subscribe((value) => {
      const picked = asText(fieldOf(value, 'Cod'));
      if (!picked) return;
      this.grid()?.focusRowOf(picked);
      if (!this.items().some((one) => sameEmployee(one, picked))) this.get(picked);
    });
    super.afterGetView();
  }

  override setConfigurations(): void {
    const name = this.byLocation();
    const route = this.#router.url;
    if (name) this.toolbar.setHeaderLocation({ name, route, group: this.viewName(), order: 2 });
    this.#viewRead.next();
  }

  /**
   * Loads the days of all rows or, if the rows are schedules, only the user's own days. With
   * `employee`, adds that row and loads only its days, unless other rows still lack theirs.
   */
  get(employee?: string): void {
    const othersWait = this.#peopleRead?.closed === false || this.#daysReadFailed();
    this.#peopleRead?.unsubscribe();
    this.#daysReadFailed.set(false);
    if (employee) this.#addRow(employee);
    else this.#dropDays();

    const wanted = employee && !othersWait ? [employee] : this.items();
    const rows = this.by() === 'User' ? wanted : [];
    // To the server an empty list means everybody.
    const employees = rows.length ? rows : [this.user];
    const [start, end] = this.period();
    const read = this.service.getScheduleUsers(
      start,
      end,
      employees,
      '',
      this.selection(),
      this.typeCode(),
    );
    const shown = this.#orUnread(read, {}).pipe(delayWhen(() => this.#viewRead));
    this.#peopleRead = this.#whileLoading(shown).subscribe((people) => {
      this.#keep(people);
      this.noWorkDays.set(partOf(this.schedules(), this.user));
      this.loaded.set(true);
    });
  }

  /** Loads the row of one schedule. The year view shows only this row, without its employees. */
  getItem(schedule: ScheduleRecord): Observable<unknown> {
    const { CdHor, Desc: Name, Tipo } = schedule;
    const key = scheduleKey(schedule);
    const days = this.service.getScheduleInfo(...this.period(), CdHor, Tipo);
    const users = this.mode() === 'Y' ? of([]) : this.getUsers(schedule);
    this.#scheduleOfRow.set(key, { CdHor, Desc: Name, Tipo });
    this.#addRow(key);
    return forkJoin([this.#orUnread(days, {}), this.#orUnread(users, [])]).pipe(
      tap(([InfoSchedule, Users]) =>
        this.#keep({ [key]: { Name, InfoSchedule, Users, Tipo, CdHor } }),
      ),
    );
  }

  getItems(): void {
    this.#daysReadFailed.set(false);
    this.#loadSchedules(this.#schedulesShown());
  }

  /**
   * Loads the list of the schedule field. If the rows are schedules, the first list without a type
   * filter also provides the rows, except in the year view.
   */
  getSchedules(search: unknown): Observable<ScheduleRecord[]> {
    return this.service.getSchedules(search, compactDay(dayjs()), this.typeCode()).pipe(
      tap((found) => {
        if (!this.#firstLoad || this.by() === 'User') return;
        if (this.mode() === 'Y' || this.typeCode()) return;
        this.#firstLoad = false;
        this.#loadSchedules(found);
      }),
    );
  }

  /**
   * If the rows are employees, returns those on the chosen schedule who match the text `wanted`. If
   * the rows are schedules, returns the employees on the schedule `wanted`.
   */
  getUsers(wanted: unknown): Observable<ScheduleUser[]> {
    if (this.by() === 'Schedule') return this.#peopleOn(wanted).pipe(map(usersIn));
    const schedule = this.scheduleControl.value;
    const key = `${this.period()} ${scheduleKey(schedule)}`;
    if (this.#everybody?.key !== key) {
      this.#everybody = { key, rows: this.#peopleOn(schedule).pipe(shareReplay(1)) };
    }
    const { displayUser } = this.service;
    return this.#everybody.rows.pipe(
      tap((rows) => this.acUsersSchedules.set(rows)),
      map((rows) => filterByText(usersIn(rows), displayUser(wanted), displayUser)),
    );
  }

  showYear(): void {
    this.items.update((keys) => keys.slice(0, 1));
    this.scheduleControl.setValue('');
    this.typeScheduleControl.setValue(null);
    this.mode.set('Y');
    this.setYear(dayjs().year());
  }

  /** `date` is "YYYYMMDD". A day without a record opens nothing. */
  openDetailDialog(employee: string, date: string): void {
    const { Name, InfoSchedule } = this.schedules()?.[employee] ?? {};
    const day = InfoSchedule?.[date];
    if (!day) return;
    this.service.setSelected(employee, date);
    const data = {
      context: this,
      extraDetail: 'getScheduleDetail',
      viewConfig: this.viewConfig(),
      event: dayEvent(employee, Name, date, day),
    };
    this.dialog.open(EventDetail, { data, autoFocus: false });
  }

  getScheduleDetail(event: unknown) {
    return { template: this.scheduleDetail(), event };
  }

  toggleFiltersDrawer(drawer: FiltersDrawer): void {
    drawer.toggle();
  }

  toggleItemDrawer(index: number): void {
    const key = this.items()[index];
    const others = this.openRows().filter((open) => open !== key);
    this.openRows.set(this.isDrawerOpen(index) ? others : [...others, key]);
  }

  isDrawerOpen(index: number): boolean {
    return this.openRows().includes(this.items()[index]);
  }

  drop({ previousIndex, currentIndex }: RowMove): void {
    const keys = [...this.items()];
    moveItemInArray(keys, previousIndex, currentIndex);
    this.items.set(keys);
  }

  /** Removes the row at `index`, or all rows if it is missing. */
  remove(index?: number): void {
    this.items.update((keys) => (index === undefined ? [] : keys.filter((_, at) => at !== index)));
  }

  addAll(): void {
    this.#teamReadFailed.set(false);
    this.items.update((keys) => joinEmployees(keys, this.acUsers()));
    this.get();
  }

  protected typeCode(): string {
    return this.typeScheduleControl.value?.value ?? '';
  }

  protected override reload(): void {
    if (this.by() === 'User') {
      // The team is still loading. When it has loaded, its days are read for the new period.
      if (this.#teamRead?.closed === false) return;
      return this.#teamReadFailed() ? this.#readTeam() : this.get();
    }
    this.#dropReads();
    // Reads the user's own days, from which the public holidays are taken.
    this.get();
    this.getItems();
  }

  #showType(): void {
    this.#dropReads();
    this.items.set([]);
    this.acUsersSchedules.set({});
    this.#dropDays();
    this.scheduleControl.setValue('');
    if (this.by() === 'Schedule') return this.get();
    this.userControl.setValue('');
    this.#readTeam();
  }

  #showSchedule(): void {
    if (this.by() === 'User') {
      // Otherwise "add all" could add the previous schedule's people until the new list has loaded.
      this.acUsersSchedules.set({});
      return this.userControl.setValue('');
    }
    const schedule = this.scheduleControl.value;
    const first = this.#schedulesShown().at(0);
    if (schedule && typeof schedule === 'object') {
      if (this.mode() === 'Y') this.#overtaken.next();
      this.#loadSchedules([schedule]);
    } else if (!schedule && first) {
      this.scheduleControl.setValue(first, { emitEvent: false });
    }
  }

  #readTeam(): void {
    const team = this.service.getTeam().pipe(catchError((failure) => of(nothingIfUnread(failure))));
    this.#teamRead = this.#whileLoading(team).subscribe((found) => this.#showTeam(found));
  }

  #showTeam(team?: string[]): void {
    this.#teamReadFailed.set(!team);
    // Keep the employees whom the user has picked while the team was loading.
    this.items.update((picked) => joinEmployees(team ?? [], picked));
    this.get();
  }

  #loadSchedules(schedules: ScheduleRecord[]): void {
    const reads = merge(...schedules.map((schedule) => this.getItem(schedule)));
    this.#whileLoading(reads).pipe(takeUntil(this.#overtaken)).subscribe();
  }

  #peopleOn(schedule: unknown): Observable<ScheduleRows> {
    const [code, type] = ['CdHor', 'Tipo'].map((key) => asText(fieldOf(schedule, key)));
    return this.service.getScheduleUsers(...this.period(), [], code, this.selection(), type);
  }

  #schedulesShown(): ScheduleRecord[] {
    return this.items().flatMap((key) => this.#scheduleOfRow.get(key) ?? []);
  }

  /** Adds a row. The year shows only one, so there the new row replaces the previous one. */
  #addRow(key: string): void {
    this.#teamReadFailed.set(false);
    if (this.mode() === 'Y') this.items.set([key]);
    else if (!this.items().includes(key)) this.items.update((keys) => [...keys, key]);
  }

  #keep(rows: ScheduleRows): void {
    this.schedules.update((held) => ({ ...held, ...rows }));
  }

  #dropDays(): void {
    this.schedules.set(undefined);
    this.noWorkDays.set(undefined);
  }

  #dropReads(): void {
    this.#overtaken.next();
    this.#peopleRead?.unsubscribe();
    this.#teamRead?.unsubscribe();
  }

  #whileLoading<T>(read: Observable<T>): Observable<T> {
    this.#reads.update((count) => count + 1);
    return read.pipe(finalize(() => this.#reads.update((count) => count - 1)));
  }

  #orUnread<T>(read: Observable<T>, nothing: T): Observable<T> {
    return read.pipe(
      catchError((failure) => {
        nothingIfUnread(failure);
        this.#daysReadFailed.set(true);
        return of(nothing);
      }),
    );
  }
}

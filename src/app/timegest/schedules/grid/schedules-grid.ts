import {
  afterNextRender,
  Component,
  computed,
  DestroyRef,
  inject,
  Injector,
  signal,
  viewChild,
  type ElementRef,
  type TemplateRef,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { MatButton, MatIconButton } from '@angular/material/button';
import { MatIcon } from '@angular/material/icon';
import { MatMenuModule } from '@angular/material/menu';
import { MatTooltip } from '@angular/material/tooltip';
import dayjs from 'dayjs';
import { debounceTime, firstValueFrom, merge } from 'rxjs';
import { ConfigService } from '@core/config/config-service';
import { ownTexts } from '@core/config/own-texts';
import { HttpApiService } from '@core/http/http-api-service';
import { listed, portionsOf } from '@core/http/portions';
import { KelNgUiPreloader } from '@core/preloader/preloader';
import { download } from '@device/download';
import { SpreadsheetService } from '@framework/files/spreadsheet-service';
import type { FabMenuItem } from '@framework/frame/fab/fab-service';
import { ScreenSize } from '@framework/frame/screen/screen-size';
import { GenericFormDialogComponent } from '@framework/screens/dialogs/generic-form-dialog';
import { LoadState } from '@framework/screens/load-state';
import { FiltersDrawer } from '../../planner/filters-drawer';
import { PeopleGrid } from '../../planner/people-grid';
import { PeriodNav } from '../../planner/period-nav';
import { ScheduleDetail } from '../change/schedule-detail';
import { commonDailyCode } from '../schedule-cells';
import { ScheduleFilters } from '../schedule-filters';
import { ScheduleMark } from '../schedule-mark';
import { scheduleCode } from '../schedule-records';
import { HuxNgSchedulesBase } from '../schedules-base';
import { SchedulesNotice } from '../schedules-notice';
import { dataAddress, pictureOf } from './schedules-exports';
import { SchedulesYear } from './schedules-year';
import { ShiftForm } from './shift-form';
import { ShiftPlan } from './shift-plan';

const [IMAGE, SPREADSHEET] = [0, 1];
const MEASURE_AFTER_MS = 300;

/** A month or a year of schedules on a wide screen, with shift planning and two downloads. */
@Component({
  selector: 'hux-ng-schedules',
  imports: [
    FiltersDrawer,
    KelNgUiPreloader,
    LoadState,
    MatButton,
    MatIcon,
    MatIconButton,
    MatMenuModule,
    MatTooltip,
    PeopleGrid,
    PeriodNav,
    ScheduleDetail,
    ScheduleFilters,
    ScheduleMark,
    SchedulesNotice,
    SchedulesYear,
    ShiftForm,
  ],
  templateUrl: './schedules-grid.html',
  styleUrl: './schedules-grid.scss',
})
export class SchedulesGrid extends HuxNgSchedulesBase {
  readonly #config = inject(ConfigService);
  readonly #http = inject(HttpApiService);
  readonly #sheets = inject(SpreadsheetService);
  readonly #injector = inject(Injector);
  readonly #lifetime = inject(DestroyRef);
  protected readonly screen = inject(ScreenSize);

  /** True from the start of a selection until the shift form closes. */
  readonly selecting = signal(false);
  readonly printing = signal(false);
  readonly onPrintDate = signal(dayjs());
  itemsMenuFab: FabMenuItem[] = [];

  protected readonly texts = ownTexts({
    pt: {
      unsupported: 'Este dispositivo não suporta esta funcionalidade',
      download: 'Descarregar',
      noPicture: 'Não foi possível criar a imagem. Tente de novo.',
    },
    en: {
      unsupported: 'This device does not support this feature',
      download: 'Download',
      noPicture: "The image couldn't be created. Try again.",
    },
  });

  protected readonly block = viewChild.required<ElementRef<HTMLElement>>('block');
  protected readonly year = viewChild(SchedulesYear);
  protected readonly scheduleShiftForm =
    viewChild.required<TemplateRef<unknown>>('scheduleShiftForm');
  protected readonly firstRow = computed(() => this.schedules()?.[this.items()[0]]);

  override setConfigurations(): void {
    super.setConfigurations();
    if (!this.hasSelectAccess() || !this.selection()) return;
    const { toolbar } = this;
    merge(
      toolbar.getContentScrollChange(),
      toolbar.getLeftSideNavToggle(),
      toolbar.getRightSideNavToggle(),
    )
      .pipe(debounceTime(MEASURE_AFTER_MS), takeUntilDestroyed(this.#lifetime))
      .subscribe(() => this.updateDtsContainer());
  }

  override configFab(): void {
    const byUser = this.by() === 'User';
    const entry = (key: string, elem: number) =>
      this.isVisible(key) ? [{ label: this.getLabel(key), elem }] : [];
    this.itemsMenuFab = [
      ...entry('downloadImagem', IMAGE),
      ...(byUser ? entry('downloadExcel', SPREADSHEET) : []),
    ];
    this.fabService.take(this, {
      name: this.texts().download,
      icon: byUser ? 'more_vert' : 'file_download',
      visible: 'isFabVisible',
      menu: { items: this.itemsMenuFab, choose: 'fabMenu' },
    });
  }

  /** A narrow screen has no grid to take a picture of. */
  isFabVisible(): boolean {
    const hasRows = this.loaded() && !this.loading() && this.items().length > 0;
    return this.isVisible('fab') && hasRows && this.screen.isWide();
  }

  fabMenu(elem: number): Promise<void> {
    return elem === IMAGE ? this.doExport() : this.doExportExcel();
  }

  canSelect(): boolean {
    return this.selection() && this.hasSelectAccess() && !!scheduleCode(this.scheduleControl.value);
  }

  /** Measures the cells again, in case they have moved during a drag. */
  updateDtsContainer(): void {
    this.year()?.container().update();
    window.dispatchEvent(new Event('resize'));
  }

  onSelectedDaysClick(selected: string[]): void {
    const dates = [...selected].sort();
    if (dates.length) this.openShiftFormDialog(dates, commonDailyCode(this.firstRow(), dates));
    else this.selecting.set(false);
  }

  /** The plan covers the days between the selected ones too. */
  openShiftFormDialog(dates: string[], dailyCode: string): void {
    const content = new ShiftPlan(dates[0], dates[dates.length - 1], dailyCode, '0');
    const template = this.scheduleShiftForm();
    const data = { id: 1, mode: 'edit', content, template, dates, confirmStaysOn: true };
    this.dialog
      .open(GenericFormDialogComponent, { data })
      .afterClosed()
      .pipe(takeUntilDestroyed(this.#lifetime))
      .subscribe(() => this.selecting.set(false));
  }

  getPrintDateFull(): string {
    return this.onPrintDate().locale(this.locale().language).format('LLL');
  }

  async doExport(): Promise<void> {
    if (this.printing()) return;
    const toggleSideNavs = this.#togglerOfOpenSideNavs();
    this.onPrintDate.set(dayjs());
    this.printing.set(true);
    toggleSideNavs();
    try {
      await new Promise<void>((drawn) =>
        afterNextRender(() => drawn(), { injector: this.#injector }),
      );
      download(await pictureOf(this.block().nativeElement, this.onPrintDate()));
    } catch {
      this.#http.handleErrorMessage(this.texts().noPicture, {}, 0);
    } finally {
      this.printing.set(false);
      toggleSideNavs();
    }
  }

  /** If the employees don't fit into the address of one request, saves several workbooks. */
  async doExportExcel(): Promise<void> {
    const server = this.#config.getConfig().internalServer || this.httpServer;
    const schedule = scheduleCode(this.scheduleControl.value);
    const addresses = portionsOf(this.items(), listed('parr_cad_nre')).map((employees) => {
      const data = dataAddress(server, employees, this.period(), schedule, this.typeCode());
      return this.#sheets.modelAddress('dolvane-pay-tg-sch-teams', data);
    });
    for (const [index, address] of addresses.entries()) {
      const workbook = await firstValueFrom(this.service.doExportExcel(address));
      if (!workbook) return;
      const name = addresses.length > 1 ? `${workbook.name}_${index + 1}` : workbook.name;
      await this.#sheets.save(new File([workbook], name));
    }
  }

  #togglerOfOpenSideNavs(): () => void {
    const { toolbar } = this;
    const [left, right] = [toolbar.getLeftSideNavToggleVal(), toolbar.getRightSideNavToggleVal()];
    return () => {
      if (left) toolbar.toggleLeftSideNav();
      if (right) toolbar.toggleRightSideNav();
    };
  }
}

import { Component, inject, signal } from '@angular/core';
import { MatDivider } from '@angular/material/divider';
import { firstValueFrom } from 'rxjs';
import type { TimeEventRecord } from '@app/timegest/events/event-records';
import { TimegestEventsService } from '@app/timegest/events/events-service';
import type { MarksList } from '@app/timegest/markings/clock-marking';
import { MarkingsService } from '@app/timegest/markings/markings-service';
import { compactDay } from '@app/timegest/markings/server-day';
import type { ServerRow } from '@core/http/read-reply';
import { RecordCard } from '@framework/records/record-card';
import { RecordCards } from '@framework/records/record-cards';
import { operationOf } from '@framework/screens/bases/call-service';
import { LoadState } from '@framework/screens/load-state';
import { asText } from '@framework/values/texts';
import type { ViewConfig } from '@framework/view-config/view-config';
import { DetailState } from '../approval/detail-state';
import { PendingOnlyPage } from '../approval/pending-only-page';
import { shownDay } from '../approval/shown-day';
import { SideList } from '../approval/side-list';
import { ExtraworkCard } from '../cards/extrawork-card';
import { MarkingDays } from './marking-days';

/** A request for extra work, beside the employee's clock markings and absences on its days. */
@Component({
  selector: 'detalhe-trabalhoSuplementar',
  imports: [
    DetailState,
    ExtraworkCard,
    LoadState,
    MarkingDays,
    MatDivider,
    RecordCard,
    RecordCards,
  ],
  templateUrl: './extra-work-page.html',
  styleUrl: './extra-work-page.scss',
})
export class ExtraWorkApprovalDetail extends PendingOnlyPage<ServerRow> {
  readonly #markings = inject(MarkingsService);

  override service = inject(TimegestEventsService);
  override prtFunc = operationOf(this.service, 'getExtraWorkPrtByKey');

  protected readonly shownDay = shownDay;
  protected readonly markingsView = signal<ViewConfig | undefined>(undefined);
  protected readonly markings = signal<MarksList>([]);
  protected readonly markingsRead = new SideList(() => this.start());
  protected readonly absences = signal<TimeEventRecord[]>([]);
  protected readonly absencesRead = new SideList(() => this.start());

  constructor() {
    super();
    this.viewName.set('FenwaGestaoTempo_addTrabalhoSuplementar');
  }

  override async afterGet(): Promise<void> {
    const { Nre, DtStart, DtEnd } = this.contentPrt() ?? {};
    const period = [compactDay(DtStart), compactDay(DtEnd), asText(Nre)] as const;
    const reading = firstValueFrom(this.#markings.getViewConfig());
    const view = await this.unlessOvertaken(reading);
    // Without this view's texts, the user couldn't tell an entry from an exit, or see that a day
    // has no markings.
    if (!view) return this.handleError();
    this.markingsView.set(view);
    this.markings.set(await this.markingsRead.read(this.#markings.getMarksList(...period)));
    this.absences.set(await this.absencesRead.read(this.service.getAbsentsByDates(...period)));
    await super.afterGet();
  }

  isLabelVisible(key: string): boolean {
    return this.formSpec()?.isVisible(key) ?? false;
  }

  protected shownLabel(key: string): string {
    return this.isLabelVisible(key) ? this.getLabel(key) : '';
  }
}

import { Component, inject } from '@angular/core';
import { firstValueFrom, map } from 'rxjs';
import {
  AvailabilityList,
  type AvailabilityRecord,
} from '@app/timegest/availability/availability-records';
import { AvailabilityService } from '@app/timegest/availability/availability-service';
import type { ServerRow } from '@core/http/read-reply';
import type { CardAction } from '@framework/records/record-card';
import { ConfirmDialogComponent } from '@framework/screens/dialogs/confirm-dialog';
import { ActingCardBase } from './acting-card-base';
import { namedAlike, type CardLayout } from './card-layout';
import { RequestCard } from './request-card';

/** One availability record. The approver may reject it separately from the rest of its group. */
@Component({
  selector: 'app-disponibilidade-card',
  imports: [RequestCard],
  template: '<request-card [of]="this" [actions]="actions()" />',
})
export class DisponibilidadeCard extends ActingCardBase {
  readonly #availability = inject(AvailabilityService);

  layout(): CardLayout {
    return {
      icon: 'schedule',
      title: 'nome',
      subtitle: 'nre',
      apart: 'date_time_start',
      fields: namedAlike(
        'available_type_desc',
        'param_desc',
        'group_desc',
        'date_time_start',
        'date_time_end',
        'time_start',
        'time_end',
        'reason',
        'obs',
        'rej_record',
        'status_desc',
        'rej_record_desc',
      ),
    };
  }

  rejeitar(): Promise<void> {
    return this.change(
      {
        dialog: ConfirmDialogComponent,
        id: 'confirmRejDispRec',
        title: 'labelRejectT',
        message: 'labelRejectM',
      },
      () => this.#availability.rejeitarDispRecord(new AvailabilityList([this.#record()])),
    );
  }

  protected entries(): CardAction[] {
    const isRejected = this.#record().rej_record === 'Y';
    return this.entry('menuReject', !isRejected, () => this.rejeitar());
  }

  protected read(): Promise<ServerRow | undefined> {
    const { nre, avail_grp_id, id } = this.#record();
    const reading = this.#availability.getDispoRecords(nre, avail_grp_id, '', id);
    return firstValueFrom(reading.pipe(map(([record]) => record && { ...record })));
  }

  #record(): AvailabilityRecord {
    return this.card();
  }
}

import { multipart } from '@core/http/multipart';
import { withPoint } from '@framework/values/money';
import { asText } from '@framework/values/texts';
import { Advancement } from '../advances/advancement';
import type { NamedRow } from '../expense-rows';
import { namedRow, toDisplacementList, type TravelDisplacementList } from './travel-displacement';
import { toExpenseList, type TravelExpenseList } from './travel-expense';
import type { TravelRecord } from './travel-rows';

/** A missing project or cost centre is null in a stored travel, and `undefined` in a new one. */
interface TravelHead {
  project?: Partial<NamedRow> | null;
  costCenter?: Partial<NamedRow> | null;
  reason: string;
  obs: string;
}

/**
 * A whole travel as its form edits it. A save sends all parts, and the server deletes missing ones.
 */
export class TravelForm {
  id: string;
  headerId: string;
  travel: TravelHead;
  upload: File[] | null = null;
  displacements: TravelDisplacementList;
  advancement: Advancement;
  expenses: TravelExpenseList;

  constructor(record?: TravelRecord) {
    this.id = asText(record?.ID);
    this.headerId = asText(record?.HEADER_ID);
    this.travel = {
      project: record && namedRow(record.PROJECT_ID, record.PROJECT_DESC),
      costCenter: record && namedRow(record.COST_CENTER_ID, record.COST_CENTER_DESC),
      reason: asText(record?.REASON),
      obs: asText(record?.OBS),
    };
    this.displacements = toDisplacementList(record?.DISPLACEMENTS);
    this.advancement = new Advancement(record?.ADVANCEMENT);
    this.expenses = toExpenseList(this.headerId, record?.EXPENSES);
  }

  toData(): FormData {
    const { travel, advancement } = this;
    return multipart(
      {
        pv_id: this.id,
        pv_header_id: this.headerId,
        pv_project: travel.project?.id,
        pv_cost_center: travel.costCenter?.id,
        pv_reason: travel.reason,
        pv_obs: travel.obs,
        pv_doc: this.upload || [],
      },
      ...[...this.displacements, ...this.expenses].map((row) => row.toRowParts()),
      {
        pv_adv_id: advancement.id,
        pv_adv_currency: advancement.coin?.id,
        pv_adv_value: withPoint(advancement.value),
        pv_adv_iban: advancement.iban,
        pv_adv_bic_swift: advancement.bicSwift,
        pv_adv_id_exp_items: advancement.advType?.id,
      },
    );
  }
}

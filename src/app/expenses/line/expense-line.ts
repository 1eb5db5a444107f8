import dayjs from 'dayjs';
import { LEFT_OUT, multipart } from '@core/http/multipart';
import { asRows } from '@core/http/read-reply';
import { isRecord } from '@core/is-record';
import { isoDay } from '@framework/dates/iso-day';
import { ISO_MASK } from '@framework/values/date-formats';
import { rateToSend, readAmount, withPoint } from '@framework/values/money';
import { readDate } from '@framework/values/read-date';
import { asText } from '@framework/values/texts';
import type {
  Currency,
  ExpenseContext,
  ExpenseItemType,
  InvitedEmployee,
  Itinerary,
  NamedRow,
  PaymentTypeRow,
  Vehicle,
} from '../expense-rows';
import { costUnitOf } from '../report/expense-report-payment';
import type { ExpenseReportPayment, CostUnit } from '../report/expense-report-payment';

/** The id of a plate that the user typed, which the server does not know as a vehicle. */
export const TYPED_PLATE = 'NEW';

export function typedPlate(plate: string): Vehicle {
  return { ID: TYPED_PLATE, PLATE: plate, BRAND: '', TYPE: '' };
}

type TextKey =
  | ('id' | 'headerId' | 'CAD_NRE' | 'd_start' | 'd_end' | 'h_start' | 'h_end' | 'd_buy')
  | ('amount' | 'cost' | 'value' | 'exchange_rate' | 'free_itinerary' | 'license_plate')
  | ('doc_link' | 'nr_doc' | 'doc_length' | 'doc_name' | 'doc_mimetype')
  | ('nif' | 'obs' | 'reasonExceeded' | 'guests');

/** A line as the server sends it. */
export interface LineRecord extends Partial<Record<TextKey, string>> {
  contexto?: Partial<NamedRow> & { tp_expense?: string };
  id_exp_items?: { id?: string; descricao?: string };
  currency?: Partial<NamedRow>;
  itinerary?: Partial<NamedRow>;
  vehicle?: { id?: string; plate?: string; brand?: string; type?: string };
  division?: Partial<NamedRow>;
  project?: Partial<NamedRow>;
  cost_center?: Partial<NamedRow>;
  colaboradores?: unknown;
}

/** Mostly a text with a decimal point, such as "12.5". A number works too. */
type Decimal = string | number;

const ifSet = (value: unknown) => asText(value) || LEFT_OUT;

/** One expense of a report. An empty choice is `undefined` or "". */
export class ExpenseLine {
  headerId: string;
  id: string;
  user: string;
  contexto?: ExpenseContext;
  tipo?: ExpenseItemType;
  tipoPagamento?: PaymentTypeRow;
  data: unknown;
  dataInicio: unknown;
  dataFim: unknown;
  horaInicio: string;
  horaFim: string;
  quantidade: Decimal;
  quantidadeKm: Decimal;
  numDias: Decimal;
  valor: Decimal;
  valorDiario: Decimal;
  total: string;
  doc_link: string;
  nr_doc: string;
  doc_length: string;
  doc_name: string;
  doc_mimetype: string;
  moeda?: Currency;
  cambio: string;
  itinerario?: Itinerary;
  itinerarioLivre: string;
  matricula?: Vehicle;
  numFatura: string;
  nif: string;
  colaboradores: InvitedEmployee[] | '';
  divisao?: CostUnit;
  projeto?: CostUnit;
  centroCusto?: CostUnit;
  dataBuy: unknown;
  motivo: string;
  motivoValorExcedido: { value?: string } | string;
  upload: File[] | '' = '';
  guests: string;

  /** The exchange rates that the server has given for this line, the latest one last. */
  readonly serverExchangeRates: string[];
  /** `#price()` as loaded. If the current one differs, the stored `total` no longer applies. */
  readonly #storedPrice: string;

  constructor(record: LineRecord = {}, payment?: ExpenseReportPayment) {
    const { contexto, id_exp_items: item, currency, itinerary } = record;
    this.headerId = asText(payment ? payment.id : record.headerId);
    this.id = asText(record.id);
    this.user = asText(record.CAD_NRE);
    if (contexto?.id) {
      const { id, description = '', tp_expense = '' } = contexto;
      this.contexto = { CTXT_ID: id, DESCRIPTION: description, TP_EXPENSE: tp_expense };
    }
    if (item?.id) this.tipo = { ID: item.id, DESCRIPTION: asText(item.descricao) };
    this.tipoPagamento = payment?.tipoPagamento;

    this.data = record.d_start || dayjs().format(ISO_MASK);
    this.dataInicio = record.d_start || payment?.dataInicio || '';
    this.dataFim = record.d_end || payment?.dataFim || '';
    // The report's own end may be earlier than the start of this line.
    const endsEarly = readDate(this.dataFim).isBefore(readDate(this.dataInicio), 'day');
    if (!record.d_end && endsEarly) this.dataFim = this.dataInicio;
    this.horaInicio = asText(record.h_start ?? payment?.horaInicio);
    this.horaFim = asText(record.h_end ?? payment?.horaFim);
    this.dataBuy = asText(record.d_buy);

    this.quantidade = this.quantidadeKm = this.numDias = withPoint(record.amount);
    this.valor = this.valorDiario = withPoint(record.cost);
    this.total = asText(record.value);
    if (currency?.id) this.moeda = { id: currency.id, code: asText(currency.description) };
    this.cambio = asText(record.exchange_rate);
    this.serverExchangeRates = [this.cambio];
    this.#storedPrice = this.#price();

    this.doc_link = asText(record.doc_link);
    this.doc_length = asText(record.doc_length);
    this.doc_name = asText(record.doc_name);
    this.doc_mimetype = asText(record.doc_mimetype);
    this.numFatura = this.nr_doc = asText(record.nr_doc);
    this.nif = asText(record.nif);

    if (itinerary?.id) this.itinerario = { ID: itinerary.id, VALUE: asText(itinerary.description) };
    this.itinerarioLivre = asText(record.free_itinerary);
    this.matricula = vehicleOf(record);

    this.colaboradores = asRows<InvitedEmployee>(record.colaboradores) ?? [];
    this.guests = asText(record.guests);
    // Only a new line takes these from the report. For a stored line without them, the server sends
    // a record that has no id.
    this.divisao = costUnitOf(record.division ?? payment?.divisao);
    this.projeto = costUnitOf(record.project ?? payment?.projeto);
    this.centroCusto = costUnitOf(record.cost_center ?? payment?.centroCusto);
    this.motivo = asText(record.obs);
    this.motivoValorExcedido = asText(record.reasonExceeded);
  }

  toData(employee = ''): FormData {
    const kind = this.contexto?.TP_EXPENSE;
    const isAllowance = kind === 'AC';
    const isPriced = !isAllowance && kind !== 'KM';
    const ofAllowance = (value: unknown) => ifSet(isAllowance && value);
    const vehicleId = this.matricula?.ID === TYPED_PLATE ? '' : this.matricula?.ID;
    // Don't send the stored total if the user has corrected the price.
    const total = this.#price() === this.#storedPrice && this.total;
    const reason = this.motivoValorExcedido;

    return multipart({
      pv_version: '2',
      pv_header_id: ifSet(this.headerId),
      pv_tipo_pagamento: ifSet(this.tipoPagamento?.TYPE),
      pv_cad_nre: employee,
      pv_expense_id: ifSet(this.id),
      pv_item_id: this.tipo?.ID,
      pv_d_start: isoDay(isAllowance ? this.dataInicio : this.data),
      pv_d_end: ofAllowance(isoDay(this.dataFim)),
      pv_h_start: ofAllowance(this.horaInicio),
      pv_h_end: ofAllowance(this.horaFim),
      pv_cost: ifSet(isPriced && this.valor),
      pv_amount: ifSet(kind === 'KM' ? this.quantidadeKm : isPriced && total),
      pv_quantity: isPriced ? this.quantidade : '',
      pv_id_itinerary: ifSet(this.itinerario?.ID),
      pv_free_itinerary: ifSet(this.itinerarioLivre),
      pv_id_vehicle: ifSet(vehicleId),
      pv_obs: this.motivo,
      pv_doc: Array.isArray(this.upload) ? this.upload : LEFT_OUT,
      pv_nif: this.nif,
      parr_add_employees: (this.colaboradores || []).map(({ CAD_NRE }) => CAD_NRE),
      pv_currency: this.moeda?.id,
      pv_exchange_rate: rateToSend(this.cambio, this.serverExchangeRates),
      pv_d_start_hour: ofAllowance(this.horaInicio),
      pv_d_end_hour: ofAllowance(this.horaFim),
      pv_cost_center: this.centroCusto?.id,
      pv_division: this.divisao?.id,
      pv_project: this.projeto?.id,
      pv_nr_doc: this.numFatura,
      pv_license_plate: ifSet(!vehicleId && this.matricula?.PLATE),
      pv_reason_exceeded: asText(isRecord(reason) ? reason['value'] : reason),
      pv_guests: this.guests,
      pv_date_buy: isoDay(this.dataBuy),
    });
  }

  #price(): string {
    const amounts = [this.valor, this.quantidade, this.cambio].map(readAmount);
    return [...amounts, asText(this.moeda?.id)].join(' ');
  }
}

function vehicleOf({ vehicle, license_plate }: LineRecord): Vehicle | undefined {
  if (!vehicle?.id) return license_plate ? typedPlate(license_plate) : undefined;
  const { id, plate = '', brand = '', type = '' } = vehicle;
  return { ID: id, PLATE: plate, BRAND: brand, TYPE: type };
}

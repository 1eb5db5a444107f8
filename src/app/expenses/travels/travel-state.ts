import { Subject, type Observable } from 'rxjs';
import { Latest } from '@core/latest';
import { keptPerPerson } from '@core/user-session';
import { fieldOf } from '@framework/values/field-of';
import type { TravelForm } from './travel-form';
import type { TravelRecord } from './travel-rows';

/**
 * A list of travels passes the code of its status, such as "O". The approvals pass the whole status
 * domain.
 */
type StatusValues = string | readonly { value: string }[];

class Kept {
  travel?: TravelRecord;
  form?: TravelForm;
  closeOnSave = false;
  planning?: boolean;
  detailOption?: boolean;
  status?: StatusValues;
  tab = 0;
  planTab = 0;
  phoneTab = 0;
}

/** The part of `TravelService` that keeps what the travel screens pass on to each other. */
export abstract class TravelState {
  readonly #kept = keptPerPerson(() => new Kept());
  readonly #archiveRequests = new Subject<TravelRecord>();
  /** A form that is still being read must not replace one that was selected after it. */
  protected readonly formReads = new Latest();

  getSelectedTravel(): TravelRecord | undefined {
    return this.#kept().travel;
  }

  setSelectedTravel(travel: TravelRecord | undefined): void {
    this.#kept().travel = travel;
  }

  getSelectedTravelForm(): TravelForm | undefined {
    return this.#kept().form;
  }

  setSelectedTravelForm(form: TravelForm | undefined): void {
    this.formReads.drop();
    this.#kept().form = form;
  }

  setCloseExpTravelTrue(close: boolean): void {
    this.#kept().closeOnSave = close;
  }

  isPlanning(): boolean | undefined {
    return this.#kept().planning;
  }

  setPlanning(planning: boolean): void {
    this.#kept().planning = planning;
  }

  setShowOptExpDetail(show: boolean): void {
    this.#kept().detailOption = show;
  }

  setStatusValues(values: StatusValues): void {
    this.#kept().status = values;
  }

  getIndexTabViagenMob(): number {
    return this.#kept().phoneTab;
  }

  setIndexTabViagenMob(index: number): void {
    this.#kept().phoneTab = index;
  }

  /** Emits a travel when the user downloads its documents from its card. */
  getDownloadZip(): Observable<TravelRecord> {
    return this.#archiveRequests.asObservable();
  }

  setDownloadZip(travel: TravelRecord): void {
    this.#archiveRequests.next(travel);
  }

  protected closesOnSave(): boolean {
    return this.#kept().closeOnSave;
  }

  // Public API: organisations' own screens use these.

  getStatus(): StatusValues | undefined {
    return this.#kept().status;
  }

  getFiles(): File[] {
    return [];
  }

  showOptExpDetail(): boolean | undefined {
    return this.#kept().detailOption;
  }

  getStatusValue(index: number): unknown {
    return fieldOf(this.getStatus()?.[index], 'value');
  }

  getIndexTabViagen(): number {
    return this.#kept().tab;
  }

  setIndexTabViagen(index: number): void {
    this.#kept().tab = index;
  }

  getIndexTabPlanViagen(): number {
    return this.#kept().planTab;
  }

  setIndexTabPlanViagen(index: number): void {
    this.#kept().planTab = index;
  }
}

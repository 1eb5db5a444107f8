import type { AbstractControl } from '@angular/forms';
import { of, tap, type Observable } from 'rxjs';
import { isRecord } from '@core/is-record';
import { setByUser } from '@framework/fields/control-binding';
import { autoField } from '@framework/fields/field/field-records';
import { isTyped } from '@framework/view-config/validation/unsettled';
import type { Vehicle } from '../expense-rows';
import type { ExpensesService } from '../expenses-service';
import { proposeOnly } from '../form-controls';
import { TYPED_PLATE, typedPlate } from './expense-line';

const plateText = ({ PLATE, BRAND }: Vehicle) => (BRAND ? `${PLATE} - ${BRAND}` : PLATE);

function plateField(search: (text: string) => Observable<Vehicle[]>, takesTyped: () => boolean) {
  return {
    ...autoField<Vehicle>('matricula', { code: 'ID', text: 'PLATE', show: plateText, search }),
    get acceptInput() {
      return takesTyped();
    },
    /**
     * The view's help text explains how to type a plate, so it only shows where typing is allowed.
     */
    get showHelpText(): boolean {
      return takesTyped() && !!this.helpText;
    },
    set showHelpText(_) {},
  };
}

/** An expense's licence plate: that of one of the employee's vehicles, or one that they type. */
export class PlateChoice {
  readonly field = plateField(
    (text) => this.#search(text),
    () => this.takesTypedPlate(),
  );

  /**
   * The typed plate that the line was stored with. A new expense type clears the field, and this
   * plate is then proposed again, but only once. It isn't proposed if the employee has exactly one
   * vehicle, or if the type accepts no typed plate.
   */
  #stored?: Vehicle;

  constructor(
    private readonly expenses: ExpensesService,
    private readonly control: () => AbstractControl,
    private readonly takesTypedPlate: () => boolean,
  ) {}

  /** Makes a typed plate invalid unless it has `length` characters. */
  start(length: number): void {
    const vehicle = this.#vehicle();
    this.#stored = vehicle?.ID === TYPED_PLATE ? vehicle : undefined;
    const isUnfinished = () => this.isTyped(0) && !this.isTyped(length);
    this.control().addValidators(() => (isUnfinished() ? { plate: true } : null));
  }

  /** Whether the user has typed a plate with `length` characters. 0 accepts any length. */
  isTyped(length: number): boolean {
    const text = this.#text();
    return !!text && (!length || text.length === length);
  }

  addTyped(): void {
    setByUser(this.control(), this.given());
  }

  /** The chosen vehicle or the typed plate, even if the user hasn't clicked "add". */
  given(): unknown {
    const text = this.#text();
    return text ? typedPlate(text) : this.control().value;
  }

  #text(): string {
    const { value } = this.control();
    return typeof value === 'string' ? value.trim() : '';
  }

  #vehicle(): Vehicle | undefined {
    const { value } = this.control();
    return isRecord(value) ? (this.control().value as Vehicle) : undefined;
  }

  #search(text: string): Observable<Vehicle[]> {
    // While the user types, the control still contains the vehicle that was chosen before.
    if (isTyped(this.control())) return this.expenses.getMatriculas(text, '');
    const vehicle = this.#vehicle();
    // The server doesn't know a typed plate, and would return another car or none.
    if (vehicle?.ID === TYPED_PLATE) return of([vehicle]);
    if (vehicle) return this.expenses.getMatriculas(plateText(vehicle), vehicle.ID);
    return this.expenses.getMatriculas(text, '').pipe(tap((found) => this.#propose(found)));
  }

  #propose(found: Vehicle[]): void {
    const usual = found.length !== 1 && this.takesTypedPlate() ? this.#stored : undefined;
    proposeOnly(this.control(), usual ? [usual] : found);
    if (this.#vehicle() === this.#stored) this.#stored = undefined;
  }
}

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
    /** The view's help tells how to type a plate. */
    get showHelpText(): boolean {
      return takesTyped() && !!this.helpText;
    },
    set showHelpText(_) {},
  };
}

/** A line's plate: one of the employee's vehicles, or a plate that they type. */
export class PlateChoice {
  readonly field = plateField(
    (text) => this.#search(text),
    () => this.takesTypedPlate(),
  );

  /** The line's own typed plate, until a new type has put it back once. */
  #stored?: Vehicle;

  constructor(
    private readonly expenses: ExpensesService,
    private readonly control: () => AbstractControl,
    private readonly takesTypedPlate: () => boolean,
  ) {}

  /** Only a typed plate of that length counts. */
  start(length: number): void {
    const vehicle = this.#vehicle();
    this.#stored = vehicle?.ID === TYPED_PLATE ? vehicle : undefined;
    const isUnfinished = () => this.isTyped(0) && !this.isTyped(length);
    this.control().addValidators(() => (isUnfinished() ? { plate: true } : null));
  }

  /** A length of 0 accepts any text. */
  isTyped(length: number): boolean {
    const text = this.#text();
    return !!text && (!length || text.length === length);
  }

  addTyped(): void {
    setByUser(this.control(), this.given());
  }

  /** A typed plate counts whether or not it was added. */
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
    // Meanwhile the control keeps the vehicle that was chosen before.
    if (isTyped(this.control())) return this.expenses.getMatriculas(text, '');
    const vehicle = this.#vehicle();
    // The server does not know a typed plate, and would answer with another car or with none.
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

import type { AbstractControl } from '@angular/forms';
import { of, tap, type Observable } from 'rxjs';
import { isRecord } from '@core/is-record';
import { setByUser } from '@framework/fields/control-binding';
import type { Vehicle } from '../expense-rows';
import type { ExpensesService } from '../expenses-service';
import { proposeOnly } from '../form-controls';
import { autoField } from '../look-up-fields';
import { TYPED_PLATE, typedPlate } from './expense-line';

const plateText = ({ PLATE, BRAND }: Vehicle) => (BRAND ? `${PLATE} - ${BRAND}` : PLATE);

/** A line's plate: one of the employee's vehicles, or a plate that they type and add. */
export class PlateChoice {
  readonly field = {
    ...autoField<Vehicle>('matricula', {
      key: 'ID',
      text: 'PLATE',
      show: plateText,
      search: (text) => this.#search(text),
    }),
    acceptInput: true,
  };

  /** The line's own typed plate, until a new type has put it back once. */
  #stored?: Vehicle;

  constructor(
    private readonly expenses: ExpensesService,
    private readonly control: () => AbstractControl,
    private readonly takesTypedPlate: () => boolean,
  ) {}

  start(): void {
    const vehicle = this.#vehicle();
    this.#stored = vehicle?.ID === TYPED_PLATE ? vehicle : undefined;
  }

  /** A length of 0 accepts any text. */
  isTyped(length: number): boolean {
    const text: unknown = this.control().value;
    return typeof text === 'string' && !!text && (!length || text.length === length);
  }

  addTyped(): void {
    setByUser(this.control(), typedPlate(String(this.control().value)));
  }

  #vehicle(): Vehicle | undefined {
    const { value } = this.control();
    return isRecord(value) ? (this.control().value as Vehicle) : undefined;
  }

  #search(text: string): Observable<Vehicle[]> {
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

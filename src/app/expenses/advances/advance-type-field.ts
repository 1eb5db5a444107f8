import { fieldOf } from '@framework/values/field-of';
import { autoField } from '@framework/fields/field/field-records';
import type { AdvanceType } from '../expense-rows';
import type { ExpensesService } from '../expenses-service';

export const advanceTypeField = (service: ExpensesService) =>
  autoField<AdvanceType>('advType', {
    code: 'id',
    text: 'description',
    read: () => service.advanceTypes(),
  });

/** Whether the type asks for a bank account. Only then do the bank fields show. */
export const asksForAccount = (type: unknown) => fieldOf(type, 'ask_nib') === 'S';

/** Not the opposite of `asksForAccount`: without a selected type, both are false. */
export const takesNoAccount = (type: unknown) => fieldOf(type, 'ask_nib') === 'N';

import { asText } from '@framework/values/texts';
import { autoField, chipsField } from '@framework/fields/field/field-records';
import type { CountryRow, Currency, InvitedEmployee, NamedRow } from './expense-rows';
import type { PaymentTypeRow } from './expense-rows';
import type { ExpensesService } from './expenses-service';

// The look-up fields that several forms of the area have. `name` is the form's key for the field.

/**
 * A division, cost centre or project. It may have `desc` instead of `description`, until its field
 * looks it up.
 */
type Group = NamedRow & { desc?: string };

const GROUP = {
  code: 'id',
  text: 'description',
  show: (group: Group) => asText(group.description ?? group.desc),
} as const;

export const divisionField = (name: string, service: ExpensesService) =>
  autoField<Group>(name, {
    ...GROUP,
    search: (text, id) => service.getDivisao(service.getUserConfig()?.div_type, text, id),
  });

/** Offers the cost centres of the employee's own division, even if the form has another one. */
export const costCentreField = (name: string, service: ExpensesService) =>
  autoField<Group>(name, {
    ...GROUP,
    search: (text, id) => {
      const config = service.getUserConfig();
      return service.getCCusto(config?.cc_type, config?.user_div?.id, text, id);
    },
  });

export const projectField = (name: string, service: ExpensesService) =>
  autoField<Group>(name, {
    ...GROUP,
    search: (text, id) =>
      service.getProjectosMobile(service.getUserConfig()?.prj_type, '', text, id),
  });

export const currencyField = (name: string, service: ExpensesService) =>
  autoField<Currency>(name, { code: 'id', text: 'code', read: () => service.currencies() });

export const paymentTypeField = (name: string, service: ExpensesService) =>
  autoField<PaymentTypeRow>(name, {
    code: 'TYPE',
    text: 'DESCRIPTION',
    // A stored payment type has only its code. If the look-up fails, the code shows.
    show: ({ DESCRIPTION, TYPE }) => DESCRIPTION || TYPE,
    search: (text, type) => service.getTipoPagamento(text, type),
  });

export const countryText = ({ ALPHA_2, NAME }: CountryRow) => (ALPHA_2 ? `${ALPHA_2}-${NAME}` : '');

export const countryField = (name: string, service: ExpensesService, show = countryText) =>
  autoField<CountryRow>(name, {
    code: 'ID',
    text: 'NAME',
    show,
    search: (text, id) => service.getCountriesAc(text, id),
  });

/**
 * The colleagues who shared an expense. `itemId` gives the expense's type, on which the list
 * depends.
 */
export const colleaguesField = (name: string, service: ExpensesService, itemId: () => string) =>
  chipsField<InvitedEmployee>(name, {
    code: 'CAD_NRE',
    text: 'NOME_ABRV',
    show: ({ CAD_NRE, NOME_ABRV }) => [CAD_NRE, NOME_ABRV].filter(Boolean).join(' - '),
    scope: itemId,
    search: (text, id) => service.getColabConvidados(itemId(), id ? '' : text, id),
  });

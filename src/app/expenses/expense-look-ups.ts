import { inject } from '@angular/core';
import { HttpApiService } from '@core/http/http-api-service';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import type {
  AllowanceItem,
  AvailableAdvance,
  CountryRow,
  ExpenseContext,
  ExpenseItemType,
  InvitedEmployee,
  Itinerary,
  NamedRow,
  PaymentCard,
  PaymentTypeRow,
  Vehicle,
} from './expense-rows';
import { lookUpRows } from './look-up-rows';

const GROUPS = 'STRUCT_JSON.GET_STRUCT_GROUPS_IN_TYPE';

/**
 * The part of `ExpensesService` that finds the options of autocomplete fields. After a failure, its
 * observables complete without a list.
 */
export abstract class ExpenseLookUps {
  protected readonly http = inject(HttpApiService);
  protected readonly colleagues = inject(KelColaboradorService);

  getContexto(search = '', id = '', paymentType = '', expenseKind = '') {
    return this.#lookUp<ExpenseContext>('pay_exp_json.get_user_contexts_ac', 'CTXT', {
      pv_search: search,
      pv_cad_nre: this.employee(),
      pv_nr_records: 25,
      pv_id: id,
      pv_payment_type: paymentType,
      pv_tp_exp: expenseKind,
    });
  }

  getTipoPagamento(search = '', type = '', tempLines: readonly { id: unknown }[] = []) {
    return this.#lookUp<PaymentTypeRow>('pay_exp_param_json.get_payment_type_ac', 'PAYMENT_TYPE', {
      pv_search: search,
      pv_cad_nre: this.employee(),
      pv_nr_records: 25,
      pv_type: type,
      pv_check_can_create_header: 'Y',
      ...(tempLines.length > 0 && { parr_tmp_lines_id: tempLines.map(({ id }) => id).join(',') }),
    });
  }

  getTipoItemsCtxt(search = '', id = '', contextId = '', paymentType = '', headerId = '') {
    return this.#lookUp<ExpenseItemType>('pay_exp_json.get_user_contexts_items_ac', 'ITEMS_CTXT', {
      pv_search: search,
      pv_cad_nre: this.employee(),
      pv_nr_records: 25,
      pv_id: id,
      pv_payment_type: paymentType,
      pv_header_id: headerId,
      pv_param_ctxt: contextId,
    });
  }

  getItinerariosAc(search = '', id = '') {
    return this.#lookUp<Itinerary>('pay_exp_json.get_exp_itineraries_ac', 'ITINERARIES', {
      pv_search: search,
      pv_cad_nre: this.employee(),
      pv_nr_records: 15,
      pv_id: id,
    });
  }

  getProjectosMobile(groupType = '', parentGroup = '', search = '', id = '') {
    return this.#groups(
      { pv_group_type_id: groupType, pv_group_father_id: parentGroup },
      search,
      id,
    );
  }

  getDivisao(groupType = '', search = '', id = '') {
    return this.#groups({ pv_group_type_id: groupType }, search, id);
  }

  getCCusto(groupType = '', parentGroup = '', search = '', id = '') {
    return this.getProjectosMobile(groupType, parentGroup, search, id);
  }

  getColabConvidados(itemId = '', search = '', guestNumber = '') {
    return this.#lookUp<InvitedEmployee>('PAY_EXP_JSON.GET_EMPS_ADD_EXPENSES', 'EXP_EMPS', {
      pv_cad_nre: this.employee(),
      pv_item_id: itemId,
      pv_search: search,
      pv_nre_guest: guestNumber,
      pv_nr_records: 10,
      pv_version: '2',
    });
  }

  getMatriculas(search = '', id = '') {
    return this.#lookUp<Vehicle>('pay_exp_json.get_vehicles_ac', 'VEHICLES', {
      pv_cad_nre: this.employee(),
      pv_search: search,
      pv_nr_records: 10,
      pv_id: id,
    });
  }

  getAdiantamentosAC(search = '', id = '', headerId = '') {
    const path = 'pay_exp_advan_json.get_exp_advanc_availabl_ac';
    return this.#lookUp<AvailableAdvance>(path, 'ADVANCEMENTS', {
      pv_cad_nre: this.employee(),
      pv_header_id: headerId,
      pv_search: id ? '' : search,
      pv_nr_records: 10,
      pv_id: id,
    });
  }

  getCartoesCredito(cardType = '', search = '', id = '') {
    return this.#lookUp<PaymentCard>('PAY_EXP_CARDS_JSON.get_expenses_cards', 'Cards', {
      pv_cad_nre: this.employee(),
      pv_card_type: cardType,
      pv_search: id ? '' : search,
      pv_nr_records: 20,
      pv_id: id,
    });
  }

  getCountriesAc(search = '', id = '') {
    return this.#lookUp<CountryRow>('sc_json.get_sc_countries_ac', 'PAISES', {
      pv_id: id,
      pv_search: id ? '' : search,
    });
  }

  getZonasAc(search = '', id = '', countryId = '') {
    return this.#lookUp<NamedRow>('pay_exp_json.get_zones_ac', 'ZONES', {
      pv_id: id,
      pv_search: id ? '' : search,
      pv_country_id: countryId,
    });
  }

  getHelpCosts(countryId = '', search = '') {
    return this.#lookUp<AllowanceItem>('pay_exp_param_json.get_param_itms_ac', 'EXP_ITM_AC', {
      pv_sc_country_id: countryId,
      pv_search: search,
      pv_nr_records: 15,
    });
  }

  /**
   * The employee whom the calls are about. Read at each call, since the user may pick another
   * colleague.
   */
  protected employee(): string {
    return this.colleagues.getSelectedOrOwn();
  }

  #groups(scope: object, search: string, id: string) {
    return this.#lookUp<NamedRow>(GROUPS, 'groups', {
      ...scope,
      pv_id: id,
      pv_search: search,
      pv_nr_records: 10,
      pv_version: '2',
    });
  }

  #lookUp<T>(path: string, key: string, params: object) {
    return lookUpRows<T>(this.http.read(path, params), key);
  }
}

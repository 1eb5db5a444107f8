import { TestBed } from '@angular/core/testing';
import { setByUser } from '@framework/fields/control-binding';
import { ok, settle } from '@testing/test-client';
import { openScreen, setUpViews } from '@testing/test-views';
import { ExpensesService } from '../../expenses-service';
import travelView from '../../mobile/viewconfigs/pt/travel-form-mobile.viewconfig.json';
import { TravelForm } from '../travel-form';
import { TravelService } from '../travel-service';
import { TravelFormScreen } from './travel-form-screen';

const CONFIG = { version: 301702, iban: 'PT50', user_currency: { id: '44' } };

async function openTravel(view: object = travelView, advance: object = { ID: '61' }) {
  const views = { FenwaExpensesViagensFormMobile: view };
  const { server } = setUpViews(views, [ExpensesService, TravelService]);
  server.on('get_param_items_by_ctx_type', ok({ items: { id: '60', ask_nib: 'S' } }));
  server.on('GET_CONFIGS_APP', ok({ configs: CONFIG })).on('set_travel_header', ok('Gravada'));
  await TestBed.inject(ExpensesService).loadUserConfig();
  const EMPLOYEES = [{ CAD_NRE: '1008' }];
  const travel = {
    ...{ ID: '501', REASON: 'Feira', ADVANCEMENT: advance },
    DISPLACEMENTS: [{ ID: '91' }, { ID: '92' }],
    EXPENSES: [{ ID: '95', ID_EXP_ITEMS: '31', TYPE: 'Almoço', EMPLOYEES }],
  };
  TestBed.inject(TravelService).setSelectedTravelForm(new TravelForm(travel));
  const { screen } = await openScreen(TravelFormScreen);
  const sent = () => server.requestsTo('set_travel_header').map(({ body }) => body as FormData);
  return { screen, sent };
}

async function press(selector: string) {
  document.querySelector<HTMLElement>(selector)!.click();
  await settle();
}

describe('the form of a stored travel', () => {
  it('holds its legs: one that was removed is a change, until it is back', async () => {
    const { screen } = await openTravel();
    const isChanged = () => screen.form().dirty;
    const legs = screen.form().controls['displacements'];
    const stored = legs.value as unknown[];
    screen.toggleAction('REMOVERDESLOCACAO', stored[1], 1);
    setByUser(screen.form().get('travel.reason')!, 'Feira');
    expect(isChanged()).toBe(true);
    setByUser(legs, stored);
    expect(isChanged()).toBe(false);
  });

  it('keeps a changed account a change, whatever the advance is paid by meanwhile', async () => {
    const { screen } = await openTravel();
    const [type, bic] = ['advType', 'bicSwift'].map((key) =>
      screen.form().get(`advancement.${key}`)!,
    );
    const stored = { id: '60', ask_nib: 'S' };
    type.setValue(stored);
    setByUser(bic, 'NOVOPTPL');
    setByUser(type, { id: '62', ask_nib: 'N' });
    setByUser(type, stored);
    expect([bic.value, screen.form().dirty]).toEqual(['NOVOPTPL', true]);
  });

  it('requests an advance of the only type if the field is hidden', async () => {
    const advType = { ...travelView.edit.advType, visible: false };
    const { screen } = await openTravel({ edit: { ...travelView.edit, advType } }, {});
    const [type, value] = ['advType', 'value'].map((key) =>
      screen.form().get(`advancement.${key}`)!,
    );
    const held: unknown[] = [type.value];
    for (const amount of ['100', '']) {
      setByUser(value, amount);
      await settle();
      held.push(type.value);
    }
    expect(held).toMatchObject(['', { id: '60' }, '']);
  });

  it('requires an amount once the user has selected a type of advance', async () => {
    const { screen } = await openTravel({ edit: travelView.edit }, {});
    const [type, value] = ['advType', 'value'].map((key) =>
      screen.form().get(`advancement.${key}`)!,
    );
    const valid = [value.valid];
    for (const choice of [{ id: '60', ask_nib: 'S' }, '']) {
      setByUser(type, choice);
      await settle();
      valid.push(value.valid);
    }
    expect(valid).toEqual([true, false, true]);
  });

  it('sends what it showed at the click on save, after the user has confirmed', async () => {
    const { screen, sent } = await openTravel();
    void screen.submit();
    await settle();
    screen.form().get('travel.reason')!.setValue('Tarde demais');
    await press('kel-confirm-dialog button:last-child');
    const parts = ['pv_reason', 'parr_exp_line_employees', 'pv_adv_iban', 'pv_close_exp_travel'];
    expect(sent().map((data) => parts.map((part) => data.get(part)))).toEqual([
      ['Feira', '1008', '', 'Y'],
    ]);
  });
});

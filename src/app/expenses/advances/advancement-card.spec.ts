import { httpError, ok, refused, settle } from '@testing/test-client';
import { openScreen, setUpViews } from '@testing/test-views';
import { ExpensesService } from '../expenses-service';
import { AdvanceService } from './advance-service';
import { AdvancementCard } from './advancement-card';
import { AdvancesScreen } from './advances-screen';

it.each([
  ['alone', ok({ ADVANCEMENTS: [] }), 'alguns dados dos adiantamentos'],
  ['with the list', httpError(500), 'Não foi possível carregar estes dados'],
])('the currencies can be read again if they failed %s', async (_, advances, notice) => {
  const { server } = setUpViews({ FenwaExpensesAdiantamentoMobile: {} }, [
    ExpensesService,
    AdvanceService,
  ]);
  server
    .on('_json.', ok({}))
    .on('GET_CONFIGS_APP', ok({ configs: { version: 101400 } }))
    .on('get_advanc_ongoing', advances)
    .on('get_currencies', httpError(500));
  await openScreen(AdvancesScreen);
  expect(document.body.textContent).toContain(notice);
  server
    .on('get_advanc_ongoing', ok({ ADVANCEMENTS: [] }))
    .on('get_currencies', ok({ currencies: [] }))
    .on('get_param_items', ok({ items: [] }));
  document.querySelector<HTMLElement>('try-again button')!.click();
  await settle();
  expect(document.querySelector('record-cards')).not.toBeNull();
  expect(document.querySelector('unread-list')).toBeNull();
});

it('a refused withdrawal keeps its reason for the next try', async () => {
  const { server } = setUpViews({}, [ExpensesService, AdvanceService]);
  server.on('_json.', ok({}));
  server.on('cancel_advance', refused());
  const label = (text: string) => ({ label: text, visible: true });
  const viewConfig = {
    view: { menuCancelar: label('Cancelar'), cancelConfirmBtn: label('Sim') },
  };
  const advancement = { ID: '61', WFM_STATUS: 'PEN' };
  const { fixture } = await openScreen(AdvancementCard, { advancement, viewConfig });
  const reason = async () => {
    fixture.nativeElement.querySelector('header button').click();
    await settle();
    document.querySelector<HTMLElement>('[role=menuitem]')?.click();
    await settle();
    return document.querySelector<HTMLTextAreaElement>('advanceCancelDialog textarea')!;
  };
  const box = await reason();
  box.value = 'Viagem adiada';
  box.dispatchEvent(new Event('input'));
  document.querySelector<HTMLElement>('advanceCancelDialog button')?.click();
  await settle();
  expect((await reason()).value).toBe('Viagem adiada');
});

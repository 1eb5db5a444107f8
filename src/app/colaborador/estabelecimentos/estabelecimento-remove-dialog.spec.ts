import { TestBed } from '@angular/core/testing';
import { AuthService } from '@core/auth/auth-service';
import { SessionHold } from '@core/auth/session-hold';
import { httpError, ok, refused, settle, setUpClient, shownMessage } from '@testing/test-client';
import { openScreen } from '@testing/test-views';
import { EstabelecimentoEnsinoCard } from './estabelecimento-ensino-card';
import { SchoolRecord } from './school-record';
import { SchoolsService } from './schools-service';

const field = { label: 'Campo', visible: true };
const view = { estabelecimento: field, dataInicio: field, dataFim: field, menuEditar: field };

async function remove(reply: object) {
  const { server } = setUpClient({}, [SchoolsService]);
  TestBed.inject(SessionHold);
  void TestBed.inject(AuthService).setAuthUser({ userId: 7, userCode: '1007' });
  server.on('DEL_ESTAB_ENSINO', reply);
  const card = new SchoolRecord({
    ID: 5,
    NRE: 1007,
    ESTAB_ENSINO_ID: 40,
    ESTAB_DESC: 'Escola A',
  });
  const { screen } = await openScreen(EstabelecimentoEnsinoCard, { card, viewConfig: { view } });
  const reload = vi.fn();
  screen.onRefresh.subscribe(reload);

  screen.openRemoveDialog();
  await settle();
  const dialog = document.querySelector('mat-dialog-container');
  expect(dialog?.textContent).toContain('Remover Escola A');
  dialog?.querySelectorAll('button')[1].click();
  dialog?.querySelectorAll('button')[1].click();
  return { server, card, dialog, reload };
}

describe('removing a school', () => {
  it.each([
    ['is accepted', ok({ status: '1', text: 'Removido.' }), true, 'Removido.'],
    ['is refused in the record', ok({ status: 0, texto: 'Em uso.' }), false, 'Em uso.'],
    ['is refused in the envelope', refused('Sem acesso.'), false, 'Sem acesso.'],
    [
      'is not confirmed',
      ok({}),
      false,
      expect.stringContaining('possível confirmar se ficou registado'),
    ],
    ['fails', httpError(500), false, expect.stringMatching(/\w/)],
  ])(
    'tells the user, and reloads the list only if it is gone: the call %s',
    async (_, reply, isGone, message) => {
      const { server, card, dialog, reload } = await remove(reply);
      expect(await shownMessage()).toEqual(message);
      expect(server.requestsTo('DEL_ESTAB_ENSINO')).toHaveLength(1);
      expect(dialog?.isConnected).toBe(false);
      expect(card.isRemovido()).toBe(isGone);
      expect(reload).toHaveBeenCalledTimes(Number(isGone));
    },
  );

  it('asks for the sign-in above the list when it meets a lost session', async () => {
    await remove({ status: 0, id: 401, message: ['Missing authentication'] });
    await settle();
    expect(TestBed.inject(AuthService).held()).toBe(true);
  });
});

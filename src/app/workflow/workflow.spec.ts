import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { HouseholdService } from '@app/colaborador/agregados/household-service';
import { DocumentsService } from '@app/colaborador/documentos/documents-service';
import { AddressesService } from '@app/colaborador/enderecos/addresses-service';
import { ExpensesService } from '@app/expenses/expenses-service';
import { TravelService } from '@app/expenses/travels/travel-service';
import { TimegestEventsService } from '@app/timegest/events/events-service';
import { ExtraWorkService } from '@app/timegest/requests/extra-work/extra-work-service';
import { AuthService } from '@core/auth/auth-service';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { KelFabService } from '@framework/frame/fab/fab-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import type { WorkflowActivity, WorkflowHistoryEntry } from '@shell/workflow/workflow-records';
import { WorkflowService } from '@shell/workflow/workflow-service';
import { httpError, ok, refused, settle, shownMessage } from '@testing/test-client';
import { lateReply, openScreen, setUpViews } from '@testing/test-views';
import { waitFor } from '@testing/wait-for';
import { detailRouteOf } from './approval-model-code';
import { isChanged, shownValue, type ValuePath } from './approval/changed-values';
import { DetalheGenericoMobile } from './approval/detalhe-generico-mobile';
import { requesterOf } from './approval/requester';
import { APPROVAL_VIEW } from './approval/workflow-detail-base';
import { Decisions } from './decisions';
import { AtividadesMobile } from './inbox/atividades-mobile';
import { decisionsFor, distinctActions } from './inbox/bulk-action';
import { ListaAtividades } from './inbox/lista-atividades';
import { DocumentsApprovalDetail, HouseholdApprovalDetail } from './record-changes/card-pair-pages';
import { AddressesApprovalDetail } from './record-changes/changed-field-pages';
import { GenericApprovalDetail } from './record-changes/generic-page';
import approvalView from './viewconfigs/pt/detalhefluxosDeTrabalhoViewConfig.json';
import modelsView from './viewconfigs/pt/fluxosDeTrabalhoGroupViewConfig.json';
import listView from './viewconfigs/pt/fluxosDeTrabalhoViewConfig.json';
import { TravelApprovalDetail } from './expenses/travel-page';
import { ExtraWorkApprovalDetail } from './time/extra-work-page';
import { Workflow } from './workflow';

const APPROVE = { id: 7, label: 'Aprovar' };
const REJECT = { id: 9, label: 'Rejeitar' };
const [NO_DATA, FAILED] = ['Sem dados', 'Não foi possível carregar estes dados'];

const activity = (id: number, more: Partial<WorkflowActivity> = {}): WorkflowActivity => ({
  id,
  id_ins_model: 500 + id,
  itmKey: 900 + id,
  code_model: 'OTHER',
  user_key: '1002',
  actions: [APPROVE],
  ...more,
});
const type = (id: number, user_id = '') => ({
  id,
  id_model: 11,
  name: 'Chefia',
  count: 1,
  user_id,
});
const labels = (...keys: string[]) => ({
  view: Object.fromEntries(keys.map((key) => [key, { label: key, visible: true }])),
});

function start(opened = activity(1)) {
  const { server } = setUpViews(
    {
      general: { view: { noData: { label: NO_DATA, visible: true, common: true } } },
      FenwafluxosDeTrabalhoMain_fluxosDeTrabalhoGroup: modelsView,
      FenwafluxosDeTrabalhoMain_Actividades: listView,
      [APPROVAL_VIEW]: approvalView,
      FenwaColaborador_enderecos: labels('extensao', 'docPassword'),
      FenwaColaborador_agregados: labels('nome'),
      FenwaColaborador_documentosAgregados: labels('agregado', 'numero'),
      FenwaGestaoTempo_addTrabalhoSuplementar: labels(),
      FenwaMarkingsModels: labels('labelSaida'),
      FenwaExpenses_Travels_Closed: labels(),
    },
    [
      ...[Decisions, AddressesService, DocumentsService, HouseholdService],
      ...[TimegestEventsService, ExtraWorkService, ExpensesService, TravelService],
    ],
  );
  server
    .on('get_wfm_activities_pen_user', ok({ activities: [type(1), type(2), type(2, '5')] }))
    .on('get_wfm_ins_activ', ok({ ins_activities: { ...activity(1), actions: APPROVE } }))
    .on('get_wfm_proc_', ok({}))
    .on('get_wfui_info', ok({ ActPend: 4 }));
  const workflow = TestBed.inject(WorkflowService);
  workflow.setSelectedModel({ id: 11, name: 'Férias' });
  workflow.setSelectedActivity(opened);
  return { server, workflow, fab: TestBed.inject(KelFabService) };
}

const pageText = () => document.body.textContent;

async function confirm(): Promise<void> {
  await settle();
  document.querySelector<HTMLElement>('submission button:last-child')!.click();
  await settle();
}

describe('the rules of the approvals', () => {
  it.each([
    ['PAY_TG_REST', 'TrabalhoSuplementar'],
    ['PAY_TG_TSK_X', 'Tarefas'],
    ['pay_tg_rest', ''],
    ['REZ_EVA_MANAGER', ''],
  ])('leads from %s to "%s"', (code, route) => {
    expect(detailRouteOf(code)).toBe(route);
  });

  it('pairs an action, by its id, with each marked activity that offers it and is not queued', () => {
    const validate = { id: 7, label: 'Validar' };
    const activities = [
      activity(1, { selected: true, actions: [REJECT, APPROVE] }),
      activity(2),
      activity(3, { selected: true, actions: [validate, REJECT] }),
      activity(4, { selected: true, has_activity_queue: 'Y', actions: [{ id: 7, label: 'X' }] }),
      activity(5, { selected: true, actions: [REJECT] }),
    ];
    expect(distinctActions(activities)).toEqual([REJECT, APPROVE, validate]);
    expect(decisionsFor(activities, validate)).toMatchObject([
      { activity: { id: 1 }, action: APPROVE },
      { activity: { id: 3 }, action: validate },
    ]);
  });

  const postal = ['a.code', 'a.place'];
  it.each<[string, ValuePath, unknown, unknown, boolean]>([
    ['a meaning', 'a.meaning', { value: 1, meaning: 'X' }, { value: 2, meaning: 'X' }, false],
    ['a locality', postal, { code: '1000', place: 'A' }, { code: '1000', place: 'B' }, true],
    ['no postal code', postal, '', undefined, false],
    ['the hour of a date', 'a', new Date(2026, 2, 2, 9), new Date(2026, 2, 2, 18), false],
    ['a number and its text', 'a', 12, '12', false],
    ['zero and nothing', 'a', 0, '', true],
    ['nothing on both sides', 'a', undefined, '', false],
    ['an unset look-up', 'a', {}, null, false],
    ['two records', 'a', { id: 1 }, { id: 1 }, true],
  ])('compares %s', (_, path, old, proposed, changed) => {
    expect(isChanged(shownValue({ a: old }, path), shownValue({ a: proposed }, path))).toBe(
      changed,
    );
  });

  it.each([
    [[{ InsUsrKey: '01002', InsUsrName: 'Rui' }], { Nre: 1002, Nome: 'Rui Jorge' }, 'Rui'],
    [[{ InsUsrKey: '1003', InsUsrName: 'Emma' }], [{ CAD_NRE: '1002', NOME: 'Rui' }], 'Rui'],
    [[], { CAD_NRE: '1003', NOME: 'Emma' }, ''],
    [[], undefined, ''],
  ])('after the steps %j names the requester of %j "%s"', (steps, record, name) => {
    const history = steps as WorkflowHistoryEntry[];
    expect(requesterOf('1002', history, record)).toMatchObject({ UserName: name, UserKey: '1002' });
  });

  it("forgets the last user's selection, and selects the new user when the area closes", async () => {
    const { workflow } = start();
    const colleagues = TestBed.inject(KelColaboradorService);
    colleagues.setColaborador('1008');
    const { fixture } = await openScreen(Workflow);
    expect(colleagues.getCurrentSelectedColaborador()).toBe('');

    void TestBed.inject(AuthService).setAuthUser({ userId: 8, userCode: '1009' });
    fixture.destroy();
    expect([workflow.getSelectedModel(), workflow.getSelectedActivity()]).toEqual([
      undefined,
      undefined,
    ]);
    expect(colleagues.getCurrentSelectedColaborador()).toBe('1009');
  });
});

describe('the inbox', () => {
  it.each([
    ['get_wfm_models_pen_user', AtividadesMobile],
    ['get_wfm_activities_pen_user', ListaAtividades],
    ['get_wfm_ins_activ', ListaAtividades],
  ])('tells a refused %s from a failed one', async (call, screen: new () => unknown) => {
    const { server } = start();
    for (const [reply, text] of [
      [refused(), NO_DATA],
      [httpError(500), FAILED],
    ] as const) {
      server.on(call, reply);
      const { fixture } = await openScreen(screen);
      expect(fixture.nativeElement.textContent).toContain(text);
      fixture.destroy();
    }
  });

  it.each([
    [type(2, '5'), type(2, '5')],
    [type(3), type(1)],
  ])('returns to the type %j only while the server lists it', async (stored, chosen) => {
    start().workflow.setSelectedActivityType(stored);
    expect((await openScreen(ListaAtividades)).screen.tipoAtividade()).toEqual(chosen);
  });

  it('drops the cards of a type that is no longer the chosen one', async () => {
    const late = lateReply();
    start().server.on('pv_wfm_act_id=2', late.reply);
    const { screen } = await openScreen(ListaAtividades);
    void screen.refreshData(type(2));
    await screen.refreshData(type(1));
    late.answer(ok({ ins_activities: [activity(2)] }));
    await settle();
    expect(screen.visibleCards()).toMatchObject([{ id: 1, actions: [APPROVE] }]);
  });

  it('hides the button until the reply arrives, and keeps the comment after a refusal', async () => {
    const { server, fab } = start();
    const late = lateReply();
    server.on('set_wfm_actions', late.reply);
    await openScreen(ListaAtividades);
    document.querySelector<HTMLElement>('button.all')!.click();
    const askedWith = async () => {
      fab.menuAction(APPROVE);
      await settle();
      return document.querySelector<HTMLTextAreaElement>('submission textarea')!;
    };
    const comment = await askedWith();
    comment.value = 'Visto';
    comment.dispatchEvent(new Event('input'));
    await confirm();
    expect(fab.isFabMenuTriggerVisible()).toBe(false);
    late.answer(refused('Bloqueado'));
    expect(await shownMessage()).toBe('Pedido de 1002\nBloqueado');
    expect(fab.isFabMenuTriggerVisible()).toBe(true);
    expect((await askedWith()).value).toBe('Visto');
  });

  const DECIDED = { Historic: [{ LastAction: 'Rejeitar', InsUsrName: 'Alice' }] };
  it.each([
    [[1, 2], { data: { result: '0' } }, 'Erro na submissão'],
    [[1, 2], { text: 'Sem saldo', data: { result: '0' } }, 'Sem saldo'],
    [
      [2],
      { data: { result: '0', text: 'Sem saldo' } },
      /^Sem saldo\n.* 1001 .*\n.*Rejeitar, Alice/,
    ],
    [[], { data: { result: '0' } }, '2 de 2 pedidos já não estão pendentes da sua decisão.'],
  ])('when only %j still wait after the reply %j, says so', async (ids, reply, message) => {
    const { server, fab } = start();
    const all = [activity(1, { user_key: '1001' }), activity(2)];
    server.on('get_wfm_ins_activ', ok({ ins_activities: all }));
    server.on('get_wfm_proc_historic', ok(DECIDED)).on('set_wfm_actions', ok(reply));
    const { screen } = await openScreen(ListaAtividades);
    screen.selectAll();
    server.on(
      'get_wfm_ins_activ',
      ok({ ins_activities: all.filter(({ id }) => ids.includes(id)) }),
    );
    fab.menuAction(APPROVE);
    await confirm();
    expect(await shownMessage()).toMatch(message);
    expect(screen.content()?.map(({ id, selected }) => selected && id)).toEqual(ids);
  });

  it.each([
    ['', undefined, 'Pedido de 1001\nSem saldo.\nDecisão registada.'],
    [', which is still being looked up,', type(1), 'Sem saldo.\nDecisão registada.'],
  ])('still shows a refusal%s when another decision succeeds', async (_, of, message) => {
    const { server, workflow } = start();
    const [first, second, lookUp] = [lateReply(), lateReply(), lateReply()];
    workflow.setSelectedActivityType(of);
    server.on('get_wfm_ins_activ', lookUp.reply);
    for (const [user_key, late] of Object.entries({ 1001: first, 1002: second })) {
      server.on('set_wfm_actions', late.reply);
      const decision = { activity: activity(Number(user_key), { user_key }), action: APPROVE };
      void TestBed.inject(Decisions).send([decision], '', 'Decisão registada.');
      await settle();
    }
    first.answer(refused('Sem saldo.'));
    await settle();
    second.answer(ok({ data: { result: '1' } }));
    await settle();
    expect(await shownMessage()).toBe(message);
    // Ends the refused decision. Otherwise the browser would ask before leaving the page in the
    // tests below.
    lookUp.answer(refused());
    await settle();
  });

  it('removes a request whose decision was still being sent when the inbox opened', async () => {
    const { server } = start();
    const late = lateReply();
    server.on('get_wfm_ins_activ', ok({ ins_activities: [activity(1), activity(2)] }));
    server.on('set_wfm_actions', late.reply);
    void TestBed.inject(Decisions).send([{ activity: activity(1), action: APPROVE }], '', '');
    const { screen } = await openScreen(ListaAtividades);
    expect(screen.visibleCards()).toHaveLength(2);
    server.on('get_wfm_ins_activ', ok({ ins_activities: [activity(2)] }));
    late.answer(httpError(504));
    await settle();
    expect(screen.visibleCards()).toMatchObject([{ id: 2 }]);
  });

  const press = async (name: string) => {
    document.querySelector<HTMLElement>(`activityCard:last-of-type ${name}`)!.click();
    await settle();
  };

  function listThirty(server: ReturnType<typeof start>['server']) {
    const ids = Array.from({ length: 30 }, (_, index) => index + 1);
    server.on('get_wfm_ins_activ', () => ok({ ins_activities: ids.map((id) => activity(id)) }));
    return ids;
  }

  it('comes back from a request with as many cards as it had', async () => {
    const { server } = start();
    listThirty(server);
    vi.spyOn(TestBed.inject(Router), 'navigate').mockResolvedValue(true);
    const { fixture, screen } = await openScreen(ListaAtividades);
    const first = screen.visibleCards().length;
    screen.loadMore();
    await waitFor(() => screen.visibleCards().length === 2 * first);
    await press('[aria-label^=Consultar]');
    fixture.destroy();

    const again = await openScreen(ListaAtividades);
    expect(again.screen.visibleCards()).toHaveLength(2 * first);
    await again.screen.refreshData(type(1));
    expect(again.screen.visibleCards()).toHaveLength(first);
  });

  it('keeps a mark until its request is decided, whatever the approver does meanwhile', async () => {
    const { server, fab } = start();
    const late = lateReply();
    let waiting = [activity(1), activity(2), activity(3)];
    server.on('get_wfm_ins_activ', () =>
      ok({ ins_activities: waiting.map((one) => ({ ...one })) }),
    );
    server.on('set_wfm_actions', late.reply);
    const marks = (screen: ListaAtividades) => screen.content()?.map(({ selected }) => selected);
    const box = (at: number) => document.querySelectorAll<HTMLElement>('[type=checkbox]')[at];
    const { fixture } = await openScreen(ListaAtividades);
    box(0).click();
    fixture.destroy();
    const { screen } = await openScreen(ListaAtividades);
    expect(marks(screen)).toEqual([true, false, false]);

    fab.menuAction(APPROVE);
    await confirm();
    box(2).click();
    waiting = waiting.slice(1);
    late.answer(ok({ data: { result: 1 } }));
    await settle();
    expect(marks(screen)).toEqual([false, true]);
  });

  it('shows or counts all marked requests, and keeps its number of cards after a decision', async () => {
    const { server, fab } = start();
    const ids = listThirty(server);
    const first = await openScreen(ListaAtividades);
    const slice = first.screen.visibleCards().length;
    first.screen.loadMore();
    await waitFor(() => first.screen.visibleCards().length === 2 * slice);
    await settle();
    await press('[type=checkbox]');
    first.fixture.destroy();

    const { screen } = await openScreen(ListaAtividades);
    expect(screen.visibleCards()).toHaveLength(2 * slice);
    expect(document.querySelectorAll(':checked')).toHaveLength(1);
    server.on('set_wfm_actions', () =>
      ok({ data: { result: ids.splice(2 * slice - 1, 1).length } }),
    );
    fab.menuAction(APPROVE);
    await confirm();
    expect([ids.length, screen.visibleCards().length]).toEqual([29, 2 * slice]);

    screen.selectAll();
    await settle();
    for (const box of document.querySelectorAll<HTMLElement>(':checked')) box.click();
    await settle();
    expect(pageText()).toContain(`${29 - 2 * slice} de 29 selecionados`);
    expect(fab.isFabMenuTriggerVisible()).toBe(true);
    document.querySelector<HTMLElement>('.marks button')!.click();
    expect(fab.isFabMenuTriggerVisible()).toBe(false);
  });

  it('leads from a marked request straight to the actions', async () => {
    start();
    const opened: boolean[] = [];
    TestBed.inject(ToolbarService)
      .getFabMenuObs()
      .subscribe((open) => opened.push(open));
    await openScreen(ListaAtividades);
    expect(document.querySelector('.to-decision')).toBeNull();
    await press('[type=checkbox]');
    await press('.to-decision');
    expect(opened).toEqual([true]);
  });
});

it('sends hundreds of decisions in parts, and after a refusal keeps the marks of the rest', async () => {
  const { server, fab } = start();
  let waiting = Array.from({ length: 450 }, (_, at) => activity(100_001 + at));
  server.on('get_wfm_ins_activ', () => ok({ ins_activities: waiting }));
  server.on('set_wfm_actions', ({ urlWithParams }) => {
    const ids = new URL(urlWithParams).searchParams.getAll('parr_id_ins_act');
    if (urlWithParams.length > 8000 || ids.includes('100400')) return refused('Bloqueado');
    waiting = waiting.filter(({ id }) => !ids.includes(String(id)));
    return ok({ data: { result: 1 } });
  });
  const { screen } = await openScreen(ListaAtividades);
  screen.selectAll();
  fab.menuAction(APPROVE);
  await confirm();

  const done = 450 - waiting.length;
  expect(done).toBeGreaterThan(100);
  expect(await shownMessage()).toBe(
    `Bloqueado\n${done} de 450 pedidos já não estão pendentes da sua decisão.`,
  );
  expect(screen.content()?.map(({ id, selected }) => selected && id)).toEqual(
    waiting.map(({ id }) => id),
  );
});

describe('the approval screen', () => {
  it.each([
    [ok({ data: { result: '1' } }), 'Decisão registada.'],
    [ok({ data: { result: '0' } }), 'Pedido de 1002\nErro na submissão'],
    [null, 'Pedido de 1002\nErro na submissão'],
    [refused('Bloqueado'), 'Pedido de 1002\nBloqueado'],
  ])('after the reply %j says "%s", counts anew and returns', async (reply, message) => {
    const { server, fab } = start();
    server.on('set_wfm_actions', reply);
    const leave = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
    await openScreen(DetalheGenericoMobile);
    fab.menuAction(APPROVE);
    await confirm();
    expect(await shownMessage()).toBe(message);
    expect(TestBed.inject(AuthService).getAuthUser().actPend).toBe(4);
    expect(leave.mock.calls.join()).toMatch(/^\/fenwa\/FluxosTrabalho\/Atividades,[^,]*$/);
  });

  it('sends no decision on a request that its employee has amended meanwhile', async () => {
    const { server, fab } = start();
    const steps = [{ LastAction: 'Submeter' }];
    server.on('get_wfm_proc_historic', () => ok({ Historic: steps }));
    const leave = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
    await openScreen(DetalheGenericoMobile);
    const amended = { LastAction: 'Alterar', InsUsrName: 'Rui', Assigns: { UserKey: '1003' } };
    steps.push(amended);
    fab.menuAction(APPROVE);
    await confirm();
    expect(await shownMessage()).toMatch(/^O pedido mudou .*\nÚltima ação: Alterar, Rui\.$/);
    expect(server.requestsTo('set_wfm_actions')).toEqual([]);
    expect(leave).toHaveBeenCalledOnce();
  });

  const STEP = { LastAction: 'Submeter', Assigns: { UserKey: '1003' } };

  it.each([
    ['was not there at first', ok({}), ok({ Historic: STEP })],
    ['cannot be read again', ok({ Historic: STEP }), refused('Sem acesso')],
  ])('sends a decision on a request whose history %s', async (_, first, later) => {
    const { server, fab } = start();
    server.on('get_wfm_proc_historic', first).on('set_wfm_actions', ok({ data: { result: 1 } }));
    vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
    await openScreen(DetalheGenericoMobile);
    server.on('get_wfm_proc_historic', later);
    fab.menuAction(APPROVE);
    await confirm();
    expect(await shownMessage()).toBe('Decisão registada.');
  });

  it('makes the browser ask before it closes the page while a decision is still unsent', async () => {
    const { server, fab } = start();
    const asksOnClosing = () =>
      !window.dispatchEvent(new Event('beforeunload', { cancelable: true }));
    server.on('get_wfm_proc_historic', ok({ Historic: STEP })).on('set_wfm_actions', refused());
    vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
    await openScreen(DetalheGenericoMobile);
    const late = lateReply();
    server.on('get_wfm_proc_historic', late.reply);
    fab.menuAction(APPROVE);
    await confirm();
    expect([asksOnClosing(), server.requestsTo('set_wfm_actions')]).toEqual([true, []]);
    late.answer(ok({ Historic: STEP }));
    await waitFor(() => expect(asksOnClosing()).toBe(false));
  });

  it('shows the sign-in form over the request if a decision finds the session lost', async () => {
    const { server, fab } = start();
    server.on('get_wfm_proc_historic', ok({ Historic: STEP }));
    vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
    await openScreen(DetalheGenericoMobile);
    server.on('get_wfm_proc_historic', { status: 0, id: 401, message: ['Missing authentication'] });
    fab.menuAction(APPROVE);
    await confirm();
    expect(TestBed.inject(AuthService).held()).toBe(true);
    expect(server.requestsTo('set_wfm_actions')).toEqual([]);
  });

  it('closes a request whose decision was still being sent when it was opened', async () => {
    const { server } = start();
    const late = lateReply();
    server.on('set_wfm_actions', late.reply);
    void TestBed.inject(Decisions).send([{ activity: activity(1), action: APPROVE }], '', '');
    const leave = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
    await openScreen(DetalheGenericoMobile);
    expect(leave).not.toHaveBeenCalled();
    late.answer(ok({ data: { result: 1 } }));
    await settle();
    expect(leave.mock.calls.join()).toMatch(/^\/fenwa\/FluxosTrabalho\/Atividades,[^,]*$/);
  });

  it.each([
    [{}, true],
    [{ has_activity_queue: 'Y' }, false],
    [{ actions: [] }, false],
  ])('opens %j without its history, and offers to read that again', async (more, offersActions) => {
    const { server, fab } = start(activity(1, more));
    const late = lateReply();
    server.on('get_wfm_proc_historic', late.reply);
    await openScreen(DetalheGenericoMobile);
    expect(fab.isFabMenuTriggerVisible()).toBe(false);
    late.answer(httpError(500));
    await settle();
    expect(document.querySelector('h1')?.textContent.trim()).toBe('Férias');
    expect(pageText()).toMatch(/1002\s*Férias/);
    expect(fab.isFabMenuTriggerVisible()).toBe(offersActions);

    const first = { InsUsrName: 'Rui', InsUsrKey: '01002' };
    const last = { InsUsrName: 'Emma', InsComments: 'Urgente' };
    server.on('get_wfm_proc_historic', ok({ Historic: [first, last] }));
    document.querySelector<HTMLElement>('try-again button')!.click();
    await settle();
    expect(pageText()).toMatch(/Rui\s*1002.*Urgente.*Emma/);
  });
});

describe('the page of a change', () => {
  const CURRENT = ok({ ENDERECOS: { CAD_NRE: '1002', EXTENSAO_INT: '310' } });
  it.each([
    [ok({ PRT_ENDERECOS: { CAD_NRE: '1002', EXTENSAO_INT: '311' } }), CURRENT, /310.*311/],
    [ok({ PRT_ENDERECOS: '' }), CURRENT, NO_DATA],
    [httpError(500), CURRENT, FAILED],
    [ok({ PRT_ENDERECOS: { CAD_NRE: '1002' } }), httpError(500), FAILED],
  ])('ends with its cards, "no data" or an error', async (pending, current, text) => {
    start().server.on('prt_enderecos_json?pv_id=901', pending).on('pv_cad_nre=1002', current);
    await openScreen(AddressesApprovalDetail);
    expect(pageText()).toMatch(text);
  });

  it('shows a child’s current document beside the proposed one, and names the child if it can', async () => {
    const card = (CD_AGREGADO: number, NR_DOC_ID: string) => ({
      NRE: 1002,
      CD_DOC_ID: 1,
      CD_AGREGADO,
      NR_DOC_ID,
    });
    const household = lateReply();
    const { server } = start();
    server
      .on('prt_docs_ident', ok({ PRT_DOCUMENTOS: card(3, 'new') }))
      .on('pv_cad_nre=1002&pv_doc_type=A', ok({ DOCUMENTOS: [card(2, 'other'), card(3, 'old')] }))
      .on('get_agregados', household.reply);
    await openScreen(DocumentsApprovalDetail);
    expect(pageText()).toMatch(/A carregar os dados do familiar.*old.*new/);
    household.answer(httpError(500));
    await settle();
    expect(pageText()).toMatch(/de que familiar.*old.*new/);
    server.on('get_agregados', ok({ AGREGADOS: { CD_AGREGADO: 3, NOME_AGREGADO: 'Tomás' } }));
    document.querySelector<HTMLElement>('try-again button')!.click();
    await settle();
    expect(pageText()).toMatch(/Tomás.*old.*Tomás.*new/);
  });

  it('shows a member who is to be removed once, and says so', async () => {
    const member = { CAD_NRE: '1002', CD_AGREGADO: 3, NOME_AGREGADO: 'Tomás' };
    start(activity(1, { code_model: 'PRT_APROV_DEL_AGREGADOS' }))
      .server.on('get_prt_agregados', ok({ PRT_AGREGADOS: member }))
      .on('get_agregados', ok({ AGREGADOS: member }));
    await openScreen(HouseholdApprovalDetail);
    expect(pageText().match(/Tomás|Remoção/g)).toEqual(['Tomás', 'Remoção']);
  });

  it('tells an entry from an exit, or says that it could not be read', async () => {
    const marks = [{ '20260310': { Marks: [{ Hour: '19:02', Type: 'S' }] } }];
    const { server } = start();
    server
      .on('get_extrawork_list', ok({ ExtraWork: { 901: { DtStart: '2026/03/10' } } }))
      .on('get_marks', ok({ MarksList: marks }))
      .on('FenwaMarkingsModels', httpError(0));
    await openScreen(ExtraWorkApprovalDetail);
    expect(pageText()).toMatch(FAILED);
    server.on('FenwaMarkingsModels', labels('labelSaida'));
    document.querySelector<HTMLElement>('load-state button')!.click();
    await settle();
    expect(pageText()).toMatch(/labelSaida.*19:02|19:02.*labelSaida/);
  });

  const empty = { status: 1, message: [] };
  it.each([
    ['Porto', empty, false],
    ['Porto', refused(), false],
    ['', empty, true],
  ])('shows a travel to "%s" whose legs are answered by %j: %j', async (place, legs, shows) => {
    start()
      .server.on('get_travel_header', ok({ TRAVELS: { ID: 5, DESTINATION_LOCAL: place } }))
      .on('get_travel_displacements', legs)
      .on('PAY_EXP_TRAVEL_STATUS', ok([]))
      .on('GET_CONFIGS_APP', empty);
    const { screen } = await openScreen(TravelApprovalDetail);
    expect(screen.loaded()).toBe(shows);
  });

  it('has a placeholder that reads nothing', async () => {
    const { server } = start();
    const { screen } = await openScreen(GenericApprovalDetail);
    expect([screen.activityId, server.requests]).toEqual(['901', []]);
    expect(document.querySelectorAll('change-card')).toHaveLength(16);
  });
});

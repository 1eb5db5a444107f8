import { TestBed } from '@angular/core/testing';
import { firstValueFrom, from, type ObservableInput } from 'rxjs';
import { httpError, ok, refused, settle, setUpClient } from '@testing/test-client';
import { type } from '@testing/signed-in';
import { openScreen, setUpViews } from '@testing/test-views';
import { HuxNgEventsService } from '../team/consult-service';
import roster from '../viewconfigs/pt/plan-esc-prev-form.viewconfig.json';
import { AvailabilityForm, AvailabilityList, AvailabilityRecord } from './availability-records';
import { AvailabilityService } from './availability-service';
import { DispoRecordForm } from './dispo-record-form';

const BASE = 'http://hr/api/gestaoTempo/acme/app/pt/disponibilidade/';
const LIST = new AvailabilityList([{ id: 9 }, { id: 3 }]);
const IDS = { recordIds: ['9', '3'] };
const GROUP = { ...IDS, date: '2026/03/10', desc: 'T_20260310', availType: 'T', status: 'P' };
const FORM = { toJsonData: () => ({ id: 1 }) };

beforeEach(() => {
  vi.useFakeTimers({ now: new Date(2026, 2, 10), toFake: ['Date'] });
  vi.spyOn(console, 'error').mockImplementation(() => {});
});
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
});

it.each<[string, (service: AvailabilityService) => ObservableInput<unknown>, unknown]>([
  ['POST setRecordDisp', (s) => s.set(FORM), { id: 1 }],
  ['POST paramAC', (s) => s.getRegras('a'), { id: '', type: '', search: 'a' }],
  ['POST criarGrupo', (s) => s.criarGrupo(LIST, '', 'T'), GROUP],
  ['POST rejeitarRecords', (s) => s.criarGrupo(LIST, 'G', 'T', true), { ...GROUP, desc: 'G' }],
  [
    'GET getDispRecords?cadNreMan=1&availType=&avaiGroupId=4&recId=',
    (s) => s.getDispoRecords(1, 4),
    null,
  ],
  ['POST rejDispRecord', (s) => s.rejeitarDispRecord(LIST), IDS],
  ['POST removeDispRecordGroup', (s) => s.removeDispRecord(LIST), IDS],
  ['POST deleteDispRecord', (s) => s.delDispRecord(LIST), IDS],
  [
    'POST http://hr/api//gestaoTempo/acme/app/pt/disponibilidade/changeAvailRecordStatus',
    (s) => s.changeStatusDispRecord({ id: 9 }),
    { id: '9', status: 'T' },
  ],
  ['GET getAvailGroupsRecords?availType=T', (s) => s.getAvailGroups('T'), null],
  ['PUT changeDespacho', (s) => s.changeDespacho(FORM), { id: 1 }],
  [
    'GET http://hr/wfui_service_json.get_actions_process?pv_wfm_ins_mdl_id=5',
    (s) => s.getAccoesProcess(5),
    null,
  ],
])('sends %s', async (line, call, body) => {
  const server = setUpClient().server.on('', ok({ id: 1 }));
  await firstValueFrom(from(call(TestBed.inject(AvailabilityService))));
  const [{ method, url, body: sent }] = server.requests;
  expect([`${method} ${url.replace(BASE, '')}`, sent]).toEqual([line, body]);
});

it.each([
  [ok([{ id: 1 }, { id: 2 }]), 2],
  [ok({ id: 1 }), 1],
  [ok(), 0],
  [refused(), 0],
  [httpError(0), 'failed'],
])('finds in %j so many records: %s', async (reply, expected) => {
  setUpClient().server.on('', reply);
  const records = firstValueFrom(TestBed.inject(AvailabilityService).getDispoRecords(1));
  expect(await records.then(({ length }) => length).catch(() => 'failed')).toBe(expected);
});

it('sends a record by the rule of its kind, once its end does not lie before its start', async () => {
  const { server } = setUpViews({ roster }, [HuxNgEventsService]);
  server
    .on('paramAC', ok({ id: '2', description: 'Piquete', code: 'E' }))
    .on('setRecordDisp', ok('Feito'));
  const { screen } = await openScreen(DispoRecordForm, {
    type: 'E',
    viewName: 'roster',
    mode: 'ADD',
    content: new AvailabilityForm(),
  });
  await settle();
  expect(screen.isFormValid()).toBe(true);
  await type('dateTimeEnd', '2026-03-09');
  expect(screen.isFormValid()).toBe(false);
  await type('dateTimeEnd', '2026-03-12');
  await screen.submit();
  expect([server.requestsTo('paramAC')[0].body, server.requestsTo('setRecord')[0].body]).toEqual([
    { id: '', type: 'E', search: '' },
    expect.objectContaining({ availParamId: '2', colaboradores: ['1007'] }),
  ]);
});

it.each([{}, { required: false }, { editable: false }, { visible: false }])(
  'waits for the rules, of which it takes the only one, where the view has their field %j',
  async (rule) => {
    const insert = {
      ...roster.insert,
      availParamId: { ...roster.insert.availParamId, ...rule },
      dateTimeEnd: { ...roster.insert.dateTimeEnd, editable: false },
    };
    const { server } = setUpViews({ roster: { ...roster, insert } }, [HuxNgEventsService]);
    server.on('paramAC', httpError(0)).on('setRecordDisp', ok('Feito'));
    const content = new AvailabilityForm();
    const inputs = { type: 'E', viewName: 'roster', mode: 'ADD', content };
    const { screen } = await openScreen(DispoRecordForm, inputs);
    await type('dateTimeStart', '2026-03-12');
    expect(screen.heldBack()).toContain('Regra');

    server.on('paramAC', ok({ id: '2', description: 'Piquete', code: 'E' }));
    document.querySelector<HTMLElement>('unread-list button')?.click();
    await settle();
    await settle();
    expect(document.body.textContent).not.toContain('2026-03-10');
    await screen.submit();
    expect(server.requestsTo('setRecord')[0].body).toMatchObject({
      availParamId: '2',
      dateEnd: '2026/03/12',
    });
  },
);

it("sends a form's empty days as empty, but for the reason's in the multipart body", () => {
  const form = new AvailabilityForm(new AvailabilityRecord(4, '', undefined, 'P', 'Pico'));
  form.colaboradores[0].CAD_NRE_EMPLOYEE = '1002';
  form.horaInicio = '18:00';
  expect(Object.entries(form.toJsonData()).join(' ')).toBe(
    'id, colaboradores,1002 availParamId,4 dateStart, dateEnd,2026/03/10 reason,Pico timeStart,18:00 timeEnd, dtReason, obs,',
  );
  expect([...form.toData()].join(' ')).toBe(
    'id, parrCadNre,1002 availParamId,4 dateStart, dateEnd,2026/03/10 reason,Pico dtReason,2026-03-10 obs,',
  );
  form.colaboradores = [];
  expect(form.toJsonData()).not.toHaveProperty('colaboradores');
});

import { LiveAnnouncer } from '@angular/cdk/a11y';
import type { HttpRequest } from '@angular/common/http';
import { Component, inject, viewChild } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormControl, ReactiveFormsModule } from '@angular/forms';
import { provideRouter } from '@angular/router';
import dayjs from 'dayjs';
import { firstValueFrom } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { injectDialog } from '@core/inject-dialog';
import type { CalendarSelection } from '@framework/calendar/state/calendar-selection';
import { dayOfKey, utcDate } from '@framework/calendar/state/days';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import type { FieldSpec, ViewConfig } from '@framework/view-config/view-config';
import { provideViews } from '@framework/view-config/view-registry';
import { appViewConfig } from '@shell/view-files';
import { byId, type } from '@testing/signed-in';
import {
  httpError,
  ok,
  refused,
  settle,
  setUpClient,
  shownMessage,
  type FakeServer,
} from '@testing/test-client';
import { lateReply, openScreen } from '@testing/test-views';
import general from '../../viewconfigs/pt/geral.viewconfig.json';
import justifiable from '../shared/calendario/components/absences/view-configs/pt/absences-justifiable.viewconfig.json';
import absence from '../shared/calendario/components/absences/view-configs/pt/addAusenciaViewConfig.json';
import holidays from '../shared/calendario/components/holidays/view-configs/pt/addFeriasViewConfig.json';
import holidayChange from '../shared/calendario/components/holidays/view-configs/pt/changeFeriasViewConfig.json';
import markings from '../shared/calendario/components/marcacoes/viewconfig/pt/add-marcacoes.viewconfig.json';
import hourBank from '../viewconfigs/pt/add-bhrs.viewconfig.json';
import task from '../viewconfigs/pt/add-task.viewconfig.json';
import extraWork from '../viewconfigs/pt/add-trabalho-suplementar.viewconfig.json';
import schedule from '../viewconfigs/pt/add-troca-horario.viewconfig.json';
import calendar from '../viewconfigs/pt/calendarioViewConfig.json';
import { AbsenceRequestItem, AbsenceTypeOption } from './absences/absence-request';
import { AbsenceCodeSelect } from './absences/absence-selects';
import { ExtraWorkService } from './extra-work/extra-work-service';
import { ChangeHolidays } from './holidays/change-holidays';
import { MarcacoesWfForm } from './markings/marcacoes-wf-form';
import { injectRequestDialogs } from './request-dialogs';
import { REQUEST_KINDS } from './request-kinds';
import { RequestTemplates } from './request-templates';
import { ScheduleSwapService } from './schedule-swap/schedule-swap-service';
import { TasksService } from './tasks/tasks-service';
import { TimeRequestsModule } from './time-requests-module';

@Component({
  selector: 'test-opener',
  imports: [RequestTemplates],
  template: '<request-templates />',
})
class Opener {
  readonly templates = viewChild.required(RequestTemplates);
  readonly requests = injectRequestDialogs();
  readonly dialog = injectDialog();
}

const WRITTEN = { status: 1, id: '77', message: ['Pedido registado.'] };
const domain = (...codes: string[]) =>
  ok({ values: codes.map((value) => ({ value, meaning: `is ${value}` })) });
const param = (request: HttpRequest<unknown>, name: string) =>
  new URL(request.urlWithParams).searchParams.get(name);

let server: FakeServer;

beforeEach(() => {
  const views = [...appViewConfig, { viewName: 'general', path: './pt/general.json' }];
  ({ server } = setUpClient({}, [provideRouter([]), provideViews(views), TimeRequestsModule]));
  TestBed.inject(KelNgViewConfigService).setAppName('general');
  void TestBed.inject(AuthService).setAuthUser({ userId: 7, userCode: '1007' });
  const files = {
    'general.json': general,
    calendarioView: calendar,
    addFerias: holidays,
    changeFerias: holidayChange,
    addAusencia: absence,
    'absences-justifiable': justifiable,
    'add-trabalho': extraWork,
    'add-bhrs': hourBank,
    'add-task': task,
    'add-troca': schedule,
  };
  for (const [name, file] of Object.entries(files)) server.on(name, file);
  server
    .on('.set_', WRITTEN)
    .on('GET_WORK_DAYS', ok({}))
    .on('get_marks', ok({}))
    .on(
      'get_absent_types',
      ok({ value: 'F', meaning: 'Férias' }, { value: 'N', meaning: 'Normal' }),
    )
    .on(
      'get_absent_codes',
      ok({
        ABSENTS_CODES: [
          { ID: '30', CODE: '30', MEANING: 'Consulta', UNIDADE: 'H' },
          { ID: '40', CODE: '40', MEANING: 'Doença' },
        ],
      }),
    )
    .on('PAY_TG_OT_XW_TIPO', domain('T', 'B'))
    .on('SIM_NAO', domain('S', 'N'))
    .on('YES_NO', domain('N', 'Y'))
    .on('TIPO_HOR', domain('S', 'T'))
    .on(
      'get_motivos',
      ok({ value: '7', meaning: 'Inventário', cdArtigo: 'A1' }, { value: '8', meaning: 'Avaria' }),
    )
    .on(
      'GET_CONTAS',
      ok({
        ContasInput: [
          { ID: '5', VALUE: 'Obras' },
          { ID: '6', VALUE: 'Apoio' },
        ],
      }),
    )
    .on('getType', ok({ extraworkType: 'N' }));
});

/** Evenings of March 2026. */
const evenings = (...days: number[]) =>
  days.map((day) => {
    const cell = { day: { date: utcDate(dayOfKey(`202603${day}`)) }, hour: '18:00' };
    return [cell, cell];
  }) as CalendarSelection;

async function open(name: keyof RequestTemplates, days = evenings(10)) {
  const { screen } = await openScreen(Opener);
  void screen.requests.request(screen.templates()[name](), days, calendar);
  await settled();
}

// The first form that opens loads its code. Load it here, so that no test has to wait for it.
beforeAll(() => import('./add-events'), 60_000);

async function settled() {
  await settle();
  await vi.dynamicImportSettled();
  for (let round = 0; round < 2; round++) await settle();
  await vi.dynamicImportSettled();
  await settle();
}

function withRule(view: ViewConfig, key: string, rule: FieldSpec) {
  return { ...view, insert: { ...view.insert, [key]: { ...view.insert[key], ...rule } } };
}

const all = <E extends HTMLElement>(selector: string) => [
  ...document.querySelectorAll<E>(selector),
];
const withText = <E extends HTMLElement>(selector: string, text: string) =>
  all<E>(selector).filter((one) => one.textContent.includes(text));
const button = (text: string) => withText<HTMLButtonElement>('button', text).at(-1)!;
/** A disabled save button can still be focused: it has `aria-disabled` instead of `disabled`. */
const isOff = (text: string) => button(text)?.ariaDisabled === 'true';
const shown = () => all('mat-dialog-container').at(-1)?.textContent;

async function press(text = 'Confirmar') {
  button(text).click();
  await settled();
}

/** Chooses an option in the select or autocomplete with that label, by default in the first row. */
async function choose(label: string, option: string, row = 0) {
  const field = withText('mat-label', label)[row].closest('mat-form-field');
  const box = field?.querySelector<HTMLElement>('mat-select, input');
  box?.focus();
  box?.click();
  await settle();
  withText('mat-option', option).at(-1)?.click();
  await settled();
}

async function attach() {
  const chooser = byId('upload-chooser');
  Object.defineProperty(chooser, 'files', {
    value: [new File(['x'], 'a.pdf', { type: 'application/pdf' })],
  });
  chooser.dispatchEvent(new Event('change'));
  await settle();
}

const writes = () => server.requests.filter(({ method }) => method === 'POST');
const sent = (name: string) => (writes().at(-1)?.body as FormData).getAll(name);

describe('every request form', () => {
  it('is sent once and unchanged, for the user if nobody is selected, and stays open after a refusal', async () => {
    const { reply, answer } = lateReply();
    server.on('set_holidays', reply);
    await open('addHolidays', []);
    await press();
    await press();
    await press('Cancelar');
    answer(refused('Sem saldo.'));

    expect(await shownMessage()).toBe('Sem saldo.');
    expect([writes().length, sent('pv_cad_nre'), sent('pv_data_fim')]).toEqual([
      1,
      ['1007'],
      [dayjs().format('YYYY-MM-DD')],
    ]);
    server.on('set_holidays', WRITTEN);
    await press();
    expect(shown()).toBeUndefined();
  });

  it('says so and closes when its view cannot be read', async () => {
    server.on('addFerias', httpError(0));
    await open('addHolidays');
    expect([shown(), await shownMessage()]).toEqual([
      undefined,
      expect.stringContaining('abrir o formulário'),
    ]);
  });

  it('is held back while its end lies before its start, and marks the end', async () => {
    await open('addHolidays');
    await type('dataFim', '2026-03-11');
    await type('dataInicio', '2026-03-12');
    expect(byId('dataFim').getAttribute('aria-invalid')).toBe('true');
    await press();
    expect(writes()).toEqual([]);
    await type('dataFim', '2026-03-12');
    await press();
    expect(sent('pv_data_fim')).toEqual(['2026-03-12']);
  });

  it('closes without a question if the user has changed nothing', async () => {
    server.on('add-marcacoes', markings).on('ENTRADA_SAIDA', domain('E', 'S'));
    for (const [, kind] of REQUEST_KINDS) {
      await open(kind);
      expect(shown(), kind).toContain('Confirmar');
      await press('Cancelar');
      expect(shown(), kind).toBeUndefined();
    }
  });

  const FILES = {
    addHolidays: ['addFerias', holidays],
    addExtrawork: ['add-trabalho', extraWork],
    addBhrs: ['add-bhrs', hourBank],
    addAbsence: ['addAusencia', absence],
    addTask: ['add-task', task],
    addTrocaHor: ['add-troca', schedule],
  } as const;
  const HIDDEN = { visible: false };
  const LOCKED = { editable: false };
  it.each<[keyof typeof FILES, string, FieldSpec, string, string]>([
    ['addHolidays', 'dataInicio', HIDDEN, 'pv_data_inicio', '2026-03-10'],
    // The first of two reasons is only chosen automatically if the user can see it.
    ['addExtrawork', 'motivo', HIDDEN, 'pv_motivo', ''],
    ['addExtrawork', 'motivo', LOCKED, 'pv_motivo', '7'],
    ['addBhrs', 'motivo', HIDDEN, 'pv_motivo', '8'],
    ['addBhrs', 'tipo', HIDDEN, 'pv_tipo', 'B'],
    ['addBhrs', 'artigo', { required: true, addsRequired: true }, 'pv_motivo', '8'],
  ])('%s with %s %j sends %s as "%s"', async (name, key, rule, param, value) => {
    const [file, view] = FILES[name];
    server.on(file, withRule(view, key, rule)).on('get_prem_chamada', ok({ PremChamada: 'N' }));
    await open(name);
    await press();
    expect(sent(param)).toEqual([value]);
  });

  it.each<[keyof typeof FILES, string, FieldSpec, string]>([
    ['addHolidays', '', {}, 'pv_data_fim'],
    ['addHolidays', '', HIDDEN, 'pv_data_fim'],
    ['addTrocaHor', 'trocarHorario', LOCKED, 'parr_dt_end'],
  ])('in %s the end date moves with the start (%s%j)', async (name, prefix, rule, param) => {
    const [file, view] = FILES[name];
    const keyOf = (key: string) => (prefix ? `${prefix}D${key.slice(1)}` : key);
    const rules = withRule(view, keyOf('dataFim'), rule);
    server
      .on(file, withRule(rules, 'trocarHorarioCodigo', { required: false }))
      .on('get_regras', ok({}))
      .on('get_schedules', ok({}))
      .on('get_schedule_colab', ok({ Schedule: { Type: 'S', Code: '40' } }));
    await open(name);
    await type(keyOf('dataInicio'), '2026-03-12');
    await press();
    expect(sent(param)).toEqual(['2026-03-12']);
  });

  it.each<[keyof typeof FILES, string[], string, string]>([
    ['addExtrawork', ['02:00'], 'pv_dt_end', '2026-03-10'],
    ['addExtrawork', ['02:00', '23:00'], 'pv_dt_end', '2026-03-09'],
    ['addBhrs', ['02:00'], 'pv_dt_end', '2026-03-10'],
    ['addTask', ['02:00'], 'parr_date_end', '2026-03-10'],
  ])('%s from 22:00 on the 9th to %j sends %s as %s', async (name, hours, param, end) => {
    server.on('get_pay_tg_tsk_tasks', ok({ TASKS: { ID: '1' } })).on('get_prem_chamada', ok({}));
    await open(name, []);
    await type('dataInicio', '2026-03-09');
    await type('horaInicio', '22:00');
    for (const hour of hours) await type('horaFim', hour);
    if (name === 'addTask') await choose('Tarefa', '');
    await press();
    expect(sent(param)).toEqual([end]);
  });

  it.each([
    [['02:00'], ['Data de fim: 2026-03-11']],
    [['02:00', '23:00'], []],
  ])('after the end hours %j, a screen reader hears %j', async (hours, said) => {
    vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] });
    const announce = vi.spyOn(TestBed.inject(LiveAnnouncer), 'announce');
    await open('addExtrawork');
    for (const hour of hours) await type('horaFim', hour);
    vi.advanceTimersByTime(1000);
    vi.useRealTimers();
    expect(announce.mock.calls.flat()).toEqual(said);
  });

  it('checks call-out pay once for each period that the typed hours result in', async () => {
    await open('addExtrawork', []);
    await type('dataInicio', '2026-03-09');
    await type('horaInicio', '22:00');
    for (const hour of ['02:00', '23:30']) await type('horaFim', hour);
    const asked = server.requestsTo('getType').map((request) => param(request, 'dtFim'));
    expect(asked).toEqual(['20260310', '20260309']);
  });

  it('is held back while the end that was given to a night lies before its start', async () => {
    server.on('getType', ok({ extraworkType: 'C' }));
    await open('addExtrawork', []);
    for (const day of ['dataFim', 'dataInicio']) await type(day, '2026-03-09');
    await type('horaInicio', '22:00');
    await type('horaFim', '02:00');
    await press();
    expect([writes().length, server.requestsTo('getType').length]).toEqual([0, 0]);
    await type('dataFim', '2026-03-10');
    await press();
    expect([sent('pv_dt_end'), sent('pv_premio_chamada')]).toEqual([['2026-03-10'], ['S']]);
  });

  it('ends a night that was picked hour by hour on the next day', async () => {
    server.on('get_prem_chamada', ok({}));
    const [[first]] = evenings(10);
    await open('addExtrawork', [[first, { ...first, hour: '01:00' }]]);
    await press();
    expect([sent('pv_dt_end'), sent('pv_hr_end')]).toEqual([['2026-03-11'], ['02:00']]);
    const asked = server.requestsTo('getType').map((request) => param(request, 'dtFim'));
    expect(asked).toEqual(['20260311']);
  });

  it.each<[keyof typeof FILES, string, string, unknown, string]>([
    ['addAbsence', 'codigo', 'get_absent_codes', { ABSENTS_CODES: { ID: '40' } }, 'pv_absent_id'],
    ['addTask', 'tarefas', 'get_pay_tg_tsk_tasks', { TASKS: { ID: '40' } }, 'parr_task_id'],
    ['addExtrawork', 'motivo', 'get_motivos', { value: '40' }, 'pv_motivo'],
  ])('%s waits for the options of a hidden or locked %s', async (name, key, list, reply, param) => {
    const [file, view] = FILES[name];
    server.on('get_qualifiers', ok({ QUAL: '' }));
    for (const rule of [HIDDEN, LOCKED]) {
      server.on(file, withRule(view, key, rule)).on(list, httpError(0));
      await open(name);
      await press();
      expect(writes(), JSON.stringify(rule)).toEqual([]);
      server.on(list, ok(reply));
      await press('Tentar de novo');
      await press();
      expect([...(writes().pop()?.body as FormData)].join()).toMatch(RegExp(`${param}[^,]*,40`));
      server.requests.length = 0;

      // The server would refuse this list again, so the form can be sent without it.
      server.on(list, refused());
      await open(name);
      await press();
      expect(writes(), `${JSON.stringify(rule)} refused`).toHaveLength(1);
      server.requests.length = 0;
    }
  });

  it.each<[keyof typeof FILES, string, string, string, string]>([
    ['addExtrawork', 'artigo', 'pv_artigo', '2', 'A1'],
    ['addExtrawork', 'contaImputacao', 'pv_conta_imputacao', '', 'Obras'],
    ['addBhrs', 'premio', 'pv_premio_chamada', 'N', 'is S'],
    ['addTrocaHor', 'trocarHorarioPremio', 'parr_prem_change', '', 'prémio'],
  ])('%s with %s hidden or locked sends %s as "%s", and shows no %s', async (...row) => {
    const [name, key, param, value, other] = row;
    const [file, view] = FILES[name];
    server
      .on('get_prem_chamada', ok({ PremChamada: 'S' }))
      .on('GET_CONTAS', ok({ ContasInput: { ID: '5', VALUE: 'Obras' } }))
      .on('get_regras', ok({}))
      .on('get_schedules', ok({ Schedule: { CdHor: 'N2', Desc: 'Noite' } }))
      .on('get_schedule_colab', ok({ Schedule: { Type: 'S', Code: '40' } }));
    for (const rule of [HIDDEN, LOCKED, { disable: true }]) {
      server.on(file, withRule(view, key, rule));
      await open(name);
      if (name === 'addTrocaHor') await choose('Novo horário', 'Noite');
      expect(shown()).not.toContain(other);
      await press();
      expect([param, ...sent(param)]).toEqual([param, value]);
    }
  });

  it.each<[keyof typeof FILES, string, string, string]>([
    ['addExtrawork', 'getType', 'pv_premio_chamada', 'N'],
    ['addBhrs', 'get_prem_chamada', 'pv_premio_chamada', 'N'],
    ['addTask', 'get_qualifiers', 'parr_nr_qualif', '0'],
    ['addTask', 'get_qual_registers', 'parr_nr_qualif', '0'],
  ])('%s waits after a failed %s, and goes on after a refused one', async (name, call, ...part) => {
    server
      .on('get_pay_tg_tsk_tasks', ok({ TASKS: { ID: '7', CODE: 'OBR' } }))
      .on('get_qualifiers', ok({ QUAL: { ID: '1' } }))
      .on(call, httpError(500));
    await open(name);
    if (name === 'addTask') await choose('Tarefa', 'OBR');
    for (const next of [httpError(429), refused()]) {
      await press();
      expect(writes()).toEqual([]);
      server.on(call, next);
      await press('Tentar de novo');
    }
    await press();
    expect([part[0], ...sent(part[0])]).toEqual(part);
  });

  it('shows the days that are locked, since they are sent', async () => {
    server.on('addFerias', withRule(holidays, 'dataInicio', LOCKED));
    await open('addHolidays');
    expect(shown()).toContain('2026-03-10');
  });

  it('opens in `AddEvents`, which offers the other kinds for the same days', async () => {
    await open('addEvents');
    await type('dataFim', '2026-03-20');
    await press('Ausência');
    expect([byId('dataFim').value, !!byId('codigo')]).toEqual(['2026-03-10', true]);
  });
});

describe('an absence', () => {
  it('sends hours only with a code in hours, and asks each question once for all rows', async () => {
    await open('addAbsence', evenings(10, 12));
    expect(
      ['get_absent_types', 'get_absent_codes'].map((call) => server.requestsTo(call).length),
    ).toEqual([1, 1]);
    await choose('Motivo', 'Consulta');
    await choose('Motivo', 'Doença', 1);
    await press();
    expect([sent('pv_absent_id'), sent('pv_time_end')]).toEqual([
      ['30', '40'],
      ['19:00', ''],
    ]);
  });

  it('shows each row the markings of its own day, and tells a failed read from none', async () => {
    server
      .on('pv_date=20260310', ok({ Marks: { Hour: '08:02', Type: 'E' } }))
      .on('pv_date=20260312', httpError(0));
    await open('addAbsence', evenings(10, 12, 14));
    const [first, unread, empty] = all('request-markings').map((panel) => panel.textContent);
    expect([first, empty]).toEqual([
      expect.stringContaining('08:02'),
      expect.stringContaining('Não há marcações'),
    ]);
    expect(unread).toContain('Não foi possível');
  });

  it('offers the booked holidays, loaded once, for the type that uses them up', async () => {
    server.on(
      'get_holidays_chg_abs',
      ok({ Holidays: [{ DtStart: '2026/08/03', DT_START: '2026-08-03' }, { DT_START: 'none' }] }),
    );
    await open('addAbsence', evenings(10, 12));
    await choose('Motivo', 'Doença');
    await choose('Tipo de ausência', 'Férias');
    expect(byId('codigo').value).toBe('');
    await choose('Tipo de ausência', 'Férias', 1);
    await choose('Tipo de ausência', 'Normal', 1);
    await choose('Motivo', 'Doença');
    await choose('Motivo', 'Doença', 1);
    await choose('Dias de férias', '2026-08-03');
    await press();
    expect([sent('pv_hol_day'), server.requestsTo('get_holidays_chg_abs').length]).toEqual([
      ['2026-08-03', ''],
      1,
    ]);
  });

  it('that is recorded as holidays offers those from its own day on', async () => {
    const { screen } = await openScreen(Opener);
    const card = new AbsenceRequestItem({ dataInicio: '2026-03-05', tipoAusenciaId: 'F' });
    void screen.requests.justify(screen.templates().addAbsence(), card, '900');
    await settled();
    const reads = server.requestsTo('get_holidays_chg_abs');
    expect(reads.map((read) => param(read, 'pv_dt_ini'))).toEqual(['20260305']);
  });

  it.each([
    [{}, true],
    [{ editable: false }, false],
    [{ disable: true }, false],
  ])('with a file waits for the description, which is %j: %s', async (rule, waits) => {
    server.on('addAusencia', withRule(absence, 'descricao', rule));
    await open('addAbsence');
    await choose('Motivo', 'Doença');
    await attach();
    expect(isOff('Confirmar')).toBe(waits);
  });

  it.each([
    [
      'is confirmed',
      ok({ Absents: { Description: 'Falta', DtStart: '2026/03/05' } }),
      'Confirmar',
      1,
    ],
    [
      'is cancelled',
      ok({ Absents: { Description: 'Falta', DtStart: '2026/03/05' } }),
      'Cancelar',
      0,
    ],
    ['is empty', ok({}), '', 1],
    ['cannot be read', httpError(500), '', 1],
  ])('is justified unless the user declines: the list %s', async (_, list, answer, count) => {
    server.on('get_absents_to_justify', list);
    const { screen } = await openScreen(Opener);
    const card = new AbsenceRequestItem({
      dataInicio: '2026-03-05',
      dataFim: '2026-03-05',
      codigoAusenciaId: '99',
    });
    void screen.requests.justify(screen.templates().addAbsence(), card, '900');
    await settled();
    await choose('Motivo', 'Doença');
    button('Confirmar').click();
    await press();
    if (answer) {
      expect(shown()).toMatch(/quinta-feira, 05 de março de 2026/i);
      expect(shown()).not.toContain('Ainda não há alterações');
      await press(answer);
    }

    const reads = server.requestsTo('get_absents_to_justify');
    expect(reads.map((read) => param(read, 'pv_date_time_end'))).toEqual(['2026030523:59']);
    expect([writes().length, !!button('Confirmar')]).toEqual([count, !count]);
  });
});

describe('extra work', () => {
  it.each([
    ['another answer', ok([{ extraworkType: 'N' }]), 'N'],
    ['an empty answer', ok(), 'S'],
    ['a refusal', refused(), 'N'],
    ['a server without that question', httpError(404), 'N'],
  ])('loses its call-out pay only if a reply says so: %s', async (_, second, premium) => {
    const { reply, answer } = lateReply();
    server.on('hrFim=19', ok({ extraworkType: 'C' })).on('hrFim=21', reply);
    await open('addExtrawork');
    await type('horaFim', '21:00');
    expect(isOff('Confirmar')).toBe(true);
    answer(second);
    await settled();
    await press();
    expect([sent('pv_premio_chamada'), sent('pv_artigo'), sent('pv_tipo')]).toEqual([
      [premium],
      ['1'],
      ['T'],
    ]);
  });

  it.each([{}, { editable: false }, { disable: true }, { visible: false }])(
    'goes out with the premium that is due, where the view has the field %j',
    async (rule) => {
      server
        .on('add-trabalho', withRule(extraWork, 'premio', rule))
        .on('getType', ok({ extraworkType: 'C' }));
      await open('addExtrawork');
      const shows = /Prémio de chamada\s*(Sim|is S)/.test(shown() ?? '');
      expect(shows).toBe(!('visible' in rule));
      await press();
      expect(sent('pv_premio_chamada')).toEqual(['S']);
    },
  );

  it('lets people give up a premium that is due, also where the field is disabled', async () => {
    server
      .on('add-trabalho', withRule(extraWork, 'premio', { disable: true }))
      .on('getType', ok({ extraworkType: 'C' }));
    await open('addExtrawork');
    await choose('Prémio', 'is N');
    await press();
    expect(sent('pv_premio_chamada')).toEqual(['N']);
  });

  it('is held back while a premium is unknown, says so, and asks for it again', async () => {
    server.on('dtIni=20260310', httpError(0));
    await open('addExtrawork', evenings(10, 12));
    const notices = () => shown()?.match(/Não foi possível [^.:]+/g);
    expect([isOff('Confirmar'), notices()]).toEqual([
      true,
      ['Não foi possível saber se há prémio de chamada', 'Não foi possível carregar'],
    ]);
    withText('mat-step-header', '2º')[0].click();
    await settled();
    expect(notices()).toContain('Não foi possível carregar');

    server.on('dtIni=20260310', ok({ extraworkType: 'C' }));
    await press('Tentar de novo');
    await press();
    expect(sent('pv_premio_chamada')).toEqual(['S', 'N']);
  });

  it('can be cancelled while it waits, and then does not go out by itself', async () => {
    const { reply, answer } = lateReply();
    server.on('getType', reply);
    await open('addExtrawork');
    await press();
    await press('Cancelar');
    answer(ok({ extraworkType: 'N' }));
    await settled();
    expect(writes()).toEqual([]);
  });

  it('does not go out as hour bank when the types cannot be read', async () => {
    server.on('PAY_TG_OT_XW_TIPO', httpError(0));
    await open('addExtrawork', []);
    await type('horaInicio', '18:00');
    await type('horaFim', '19:00');
    await press();
    expect(sent('pv_tipo')).toEqual(['T']);
  });

  it('goes out with the premium that was chosen while its check was late', async () => {
    const { reply, answer } = lateReply();
    server.on('hrFim=19', ok({ extraworkType: 'C' })).on('hrFim=21', reply);
    await open('addExtrawork');
    await type('horaFim', '21:00');
    await choose('Prémio', 'is N');
    answer(ok({ extraworkType: 'C' }));
    await settled();
    await press();
    expect(sent('pv_premio_chamada')).toEqual(['N']);
  });

  it('has a displacement, which may be required, on the days of an emergency alone', async () => {
    server
      .on('add-trabalho', withRule(extraWork, 'displacement', { required: true }))
      .on('XW_TIPO_PLAN', domain('P', 'E'))
      .on('.set_', refused());
    await open('addExtrawork', evenings(10, 12));
    await press();
    expect(sent('pv_displacement')).toEqual(['', '']);
    await choose('Tipo de planeamento', 'is E');
    await press();
    expect(sent('pv_displacement')).toEqual(['N', '']);
    await choose('Tipo de planeamento', 'is P');
    await choose('Tipo de planeamento', 'is E', 1);
    await press();
    expect(sent('pv_displacement')).toEqual(['', 'N']);
  });

  it('takes only the reasons of the latest type, and goes out with no other', async () => {
    const { reply, answer } = lateReply();
    server
      .on('add-trabalho', withRule(extraWork, 'motivo', { required: false }))
      .on('pv_tipo=T', reply)
      .on('pv_tipo=B', refused());
    await open('addExtrawork');
    expect(shown()).toContain('A carregar: Motivo');
    await choose('Tipo', 'is B');
    answer(ok({ value: '1', meaning: 'Of the former type' }));
    await settled();
    expect(isOff('Confirmar')).toBe(true);

    server.on('pv_tipo=B', ok({ value: '2', cdArtigo: 'A1' }, { value: '3' }));
    await press('Tentar de novo');
    await press();
    expect([sent('pv_motivo'), sent('pv_artigo')]).toEqual([['3'], ['2']]);
  });

  it('keeps the reason that was chosen before the types came', async () => {
    const { reply, answer } = lateReply();
    server.on('PAY_TG_OT_XW_TIPO', reply);
    await open('addExtrawork');
    await choose('Motivo', 'Avaria');
    answer(domain('T', 'B'));
    await settled();
    await press();
    expect([sent('pv_motivo'), sent('pv_tipo')]).toEqual([['8'], ['T']]);
  });

  it.each([
    ['fails', httpError(0), '5'],
    ['finds nothing', ok({ ContasInput: '' }), ''],
  ])('keeps a chosen account only while it exists: its search %s', async (_, reply, account) => {
    server.on('pv_id=5', reply);
    await open('addExtrawork');
    await choose('Conta', 'Obras');
    await press();
    expect(sent('pv_conta_imputacao')).toEqual([account]);
  });

  it('in the hour bank has the employee’s own premium, also without its label', async () => {
    server.on('get_prem_chamada', httpError(0)).on('SIM_NAO', httpError(0));
    await open('addBhrs', evenings(10, 12));
    await press();
    expect(writes()).toEqual([]);
    server.on('get_prem_chamada', ok({ PremChamada: 'S' }));
    await press('Tentar de novo');
    expect(shown()).toMatch(/Prémio de chamada\s*Sim/);
    await press();
    expect([sent('pv_premio_chamada'), sent('pv_tipo'), sent('pv_motivo')]).toEqual([
      ['S', 'S'],
      ['B', 'B'],
      ['8', '8'],
    ]);
  });
});

describe('a task', () => {
  const qualifiers = [
    { ID: '1', LABEL: 'Cliente' },
    { ID: '2', LABEL: 'Obra', PARENT_ID: '1' },
    { ID: '3', LABEL: 'Fase', PARENT_ID: '2' },
  ];

  beforeEach(() => {
    server
      .on(
        'get_pay_tg_tsk_tasks',
        ok({
          TASKS: [
            { ID: '7', CODE: 'OBR' },
            { ID: '8', CODE: 'INV' },
          ],
        }),
      )
      .on('pn_task_id=7', ok({ QUAL: qualifiers }))
      .on('get_qual_registers', (request) => {
        const father = param(request, 'pv_group_father_id');
        return ok({
          VALUES: ['a', 'b'].map((end) => ({ ID: father + end, VALUE: `value ${father}${end}` })),
        });
      });
  });

  it('reloads the qualifiers below a changed one, in its own row', async () => {
    await open('addTask', evenings(10, 12));
    await choose('Tarefa', 'OBR');
    await choose('Tarefa', 'OBR', 1);
    await choose('Cliente', 'value b');
    await press();
    expect(sent('parr_qual')).toEqual(['b', 'ba', 'baa', 'a', 'aa', 'aaa']);
  });

  it('reads a qualifier below one that had no values for a while', async () => {
    server.on('pv_group_father_id=b&', ok({ VALUES: '' }));
    await open('addTask');
    await choose('Tarefa', 'OBR');
    await choose('Cliente', 'value b');
    await choose('Cliente', 'value a');
    await press();
    expect(sent('parr_qual')).toEqual(['a', 'aa', 'aaa']);
  });

  it.each([
    ['offers it', '', ['b', 'bb', 'bba']],
    ['does not', 'bb', ['b', 'ba', 'baa']],
  ])('keeps a chosen qualifier in another period that %s', async (_, gone, choices) => {
    await open('addTask');
    await choose('Tarefa', 'OBR');
    await choose('Cliente', 'value b');
    await choose('Obra', 'value bb');
    if (gone) server.on('pv_group_father_id=b&', ok({ VALUES: { ID: 'ba', VALUE: 'value ba' } }));
    await type('dataFim', '2026-03-11');
    await press();
    expect(sent('parr_qual')).toEqual(choices);
  });

  it('takes a chosen qualifier again once a period offers it', async () => {
    const offer = (...ids: string[]) =>
      server.on('pv_group_father_id=b&', ok({ VALUES: ids.map((ID) => ({ ID, VALUE: ID })) }));
    offer('ba', 'bb');
    await open('addTask');
    await choose('Tarefa', 'OBR');
    await choose('Cliente', 'value b');
    await choose('Obra', 'bb');
    offer('ba');
    await type('dataFim', '2026-03-11');
    offer('ba', 'bb');
    await type('dataFim', '2026-03-10');
    await press();
    expect(sent('parr_qual')).toEqual(['b', 'bb', 'bba']);
  });

  it('takes the first value below a qualifier that was chosen again', async () => {
    await open('addTask');
    await choose('Tarefa', 'OBR');
    await choose('Obra', 'value ab');
    for (const client of ['value b', 'value a']) await choose('Cliente', client);
    await press();
    expect(sent('parr_qual')).toEqual(['a', 'aa', 'aaa']);
  });

  it('starts anew below a chosen qualifier, also where the value between them is the same', async () => {
    const same = ok({ VALUES: { ID: 'x', VALUE: 'x' } });
    server.on('pv_qual_id=2&', same);
    await open('addTask');
    await choose('Tarefa', 'OBR');
    await choose('Fase', 'value xb');
    const stage = () =>
      withText('mat-label', 'Fase')[0].closest('mat-form-field')?.querySelector('mat-select')
        ?.textContent;
    const { reply, answer } = lateReply();
    server.on('pv_qual_id=2&', reply);
    await choose('Cliente', 'value b');
    expect(stage()).toBe('');
    answer(same);
    await settled();
    expect(stage()).toBe('value xa');
    await type('dataFim', '2026-03-11');
    await press();
    expect(sent('parr_qual')).toEqual(['b', 'x', 'xa']);
  });

  it('keeps a qualifier that another was chosen below', async () => {
    const offer = (...ids: string[]) =>
      server.on('pv_qual_id=1&', ok({ VALUES: ids.map((ID) => ({ ID, VALUE: ID })) }));
    offer('a', 'b');
    await open('addTask');
    await choose('Tarefa', 'OBR');
    await choose('Cliente', 'b');
    offer('a');
    await type('dataFim', '2026-03-11');
    await choose('Obra', 'value ab');
    offer('a', 'b');
    await type('dataFim', '2026-03-10');
    await press();
    expect(sent('parr_qual')).toEqual(['a', 'ab', 'aba']);
  });

  it('takes nothing below a hidden qualifier that has no value', async () => {
    const view = withRule(task, 'qualificadores', { visible: false });
    const [client, ...others] = qualifiers;
    // The server assumes that the first qualifier has the value "a".
    const below = others.map((it) => ({ ...it, group_father_id: 'a' }));
    server
      .on('add-task', view)
      .on('pn_task_id=7', ok({ QUAL: [client, ...below] }))
      .on('pv_group_father_id=a&', ok({ VALUES: { ID: 'aa' } }));
    await open('addTask');
    await choose('Tarefa', 'OBR');
    await press();
    expect(sent('parr_nr_qualif')).toEqual(['0']);
  });

  it('is held back until its qualifiers are read, also those below a changed one', async () => {
    server.on('pn_task_id=8', httpError(0));
    await open('addTask');
    await choose('Tarefa', 'INV');
    await press();
    expect(writes()).toEqual([]);
    server.on('pn_task_id=8', ok({ QUAL: qualifiers.slice(0, 2) }));
    await press('Tentar de novo');

    server.on('pv_group_father_id=b', httpError(0));
    await choose('Cliente', 'value b');
    await press();
    expect(writes()).toEqual([]);
    server.on('pv_group_father_id=b', ok({ VALUES: { ID: '9' } }));
    await press('Tentar de novo');
    await press();
    expect([sent('parr_task_param_id'), sent('parr_qual')]).toEqual([
      ['1', '2'],
      ['b', '9'],
    ]);
  });

  it('waits for the qualifiers of the task that was chosen last', async () => {
    const { reply, answer } = lateReply();
    server.on('pn_task_id=8', reply);
    await open('addTask');
    await choose('Tarefa', 'OBR');
    await choose('Tarefa', 'INV');
    expect(isOff('Confirmar')).toBe(true);
    answer(ok({ QUAL: { ID: '4' } }));
    await settled();
    await press();
    expect([sent('parr_task_id'), sent('parr_task_param_id')]).toEqual([['8'], ['4']]);
  });
});

it('starts a second marking with the day of the first one', async () => {
  server.on('add-marcacoes', markings).on('ENTRADA_SAIDA', domain('E', 'S'));
  await open('addMarcacoes');
  await type('marcacaoHora', '08:30');
  await press('Adicionar marcação');
  await type('marcacaoHora1', '12:30');
  await press();
  expect([sent('pv_mark_date'), sent('pv_mark_hour')]).toEqual([
    ['2026-03-10', '2026-03-10'],
    ['08:30', '12:30'],
  ]);
});

it('removes only one marking on a double click', async () => {
  server.on('add-marcacoes', markings).on('ENTRADA_SAIDA', domain('E', 'S'));
  await open('addMarcacoes');
  await type('marcacaoHora', '08:30');
  for (const [id, hour] of Object.entries({ marcacaoHora1: '12:30', marcacaoHora2: '17:30' })) {
    await press('Adicionar marcação');
    await type(id, hour);
  }
  for (const detail of [1, 2]) {
    const click = new PointerEvent('click', { pointerType: 'mouse', detail, bubbles: true });
    withText('button', 'Remover')[0].dispatchEvent(click);
    await settled();
  }
  await press();
  expect(sent('pv_mark_hour')).toEqual(['12:30', '17:30']);
});

describe('a schedule swap', () => {
  beforeEach(() => {
    server
      .on('get_regras', httpError(0))
      .on(
        'get_schedules',
        ok({ Schedule: { CdHor: 'N2', Desc: 'Noite', HE1: '22:00', HS1: '06:00' } }),
      );
  });

  it('is sent once, each row with its current schedule, in whatever order the replies come', async () => {
    const { reply, answer } = lateReply();
    await open('addTrocaHor', evenings(10, 12));
    await choose('Novo horário', 'Noite');
    await choose('Novo horário', 'Noite', 1);
    expect(all('schedule-periods .period')).toHaveLength(2);
    server.on('get_schedule_colab', (request) =>
      param(request, 'pv_date') === '20260310'
        ? reply
        : ok({ Schedule: { Type: 'T', Code: 'second' } }),
    );
    await press();
    await press();
    answer(ok({ Schedule: { Type: 'S', Code: 'first' } }));
    await settled();
    expect([writes().length, sent('parr_cod_from'), sent('parr_prem_change')]).toEqual([
      1,
      ['first', 'second'],
      ['N', 'N'],
    ]);
  });

  it('offers no schedule before its type is known, and asks for no rule by itself', async () => {
    const { reply, answer } = lateReply();
    server
      .on('TIPO_HOR', reply)
      .on('get_regras', ok({ REGRAS_FLEX: { CD_FLEX: 'F1', DS_REDZ: 'Flexível' } }))
      .on('get_schedule_colab', ok({ Schedule: { Type: 'S', Code: '40' } }));
    await open('addTrocaHor');
    await choose('Novo horário', 'Noite');
    expect(shown()).toContain('A carregar: Tipo de horário');
    answer(domain('S', 'T'));
    await settled();
    await choose('Novo horário', 'Noite');
    await press();
    expect([sent('parr_cod_to'), sent('parr_tp_to'), sent('parr_cd_flex')]).toEqual([
      ['N2'],
      ['S'],
      [''],
    ]);
  });

  it('shows a locked type as that of the chosen schedule', async () => {
    const found = { Schedule: [{ CdHor: 'N2', Desc: 'Noite', Tipo: 'T' }, { CdHor: 'D1' }] };
    server
      .on('add-troca', withRule(schedule, 'trocarHorarioTipo', { editable: false }))
      .on('get_schedules', ok(found))
      .on('get_schedule_colab', ok({ Schedule: { Type: 'S', Code: '40' } }));
    await open('addTrocaHor');
    await choose('Novo horário', 'Noite');
    expect(shown()).toMatch(/Tipo de horário\s*is T/);
    await press();
    expect([sent('parr_cod_to'), sent('parr_tp_to')]).toEqual([['N2'], ['T']]);
  });

  it('says whether the search for a typed schedule is loading or has failed', async () => {
    const { reply, answer } = lateReply();
    await open('addTrocaHor');
    server.on('get_schedules', reply);
    await type('trocarHorarioCodigo', 'Manhã');
    byId('trocarHorarioCodigo').blur();
    document.body.click();
    await settled();
    expect(shown()).toContain('A carregar: Novo horário');
    answer(refused('Sem acesso.'));
    expect(await shownMessage()).toBe('Sem acesso.');
    expect(shown()).toContain('Não foi possível carregar: Novo horário');
  });

  it.each([
    ['1', true],
    ['4', false],
  ])('takes `minLength` as the lowest number of markings: %s', async (count, off) => {
    server.on('add-troca', withRule(schedule, 'trocarHorarioMarcacoes', { minLength: 2 }));
    await open('addTrocaHor');
    await choose('Novo horário', 'Noite');
    await type('trocarHorarioMarcacoes', count);
    expect(isOff('Confirmar')).toBe(off);
  });

  it.each([
    [ok({}), 'Ocorreu um erro a processar o seu pedido'],
    [refused('Sem acesso.'), 'Sem acesso.'],
  ])('is not sent without the current schedule, and says why (%#)', async (reply, message) => {
    server.on('get_schedule_colab', reply);
    await open('addTrocaHor');
    await choose('Novo horário', 'Noite');
    await press();
    expect([writes().length, await shownMessage(), isOff('Confirmar')]).toEqual([
      0,
      message,
      false,
    ]);
  });
});

describe("what the request forms themselves don't use", () => {
  it('a change of holidays sends both periods', async () => {
    server.on('get_events_list', ok({})).on('change_holidays_json', WRITTEN);
    const { screen } = await openScreen(Opener);
    screen.dialog.open(ChangeHolidays, {
      data: { mode: 'ADD', dataIniHol: dayjs('2026-08-03'), dataFimHol: dayjs('2026-08-04') },
    });
    await settled();
    await type('diaIniSubstituicao', '2026-09-07');
    await type('diaFimSubstituicao', '2026-09-08');
    await press();
    expect(server.requestsTo('change_holidays_json')[0].urlWithParams).toContain(
      'pv_date_in_start=2026-09-07&pv_date_in_end=2026-09-08&pv_date_out_start=2026-08-03&pv_date_out_end=2026-08-04&pv_cad_nre=1007&pv_version=2',
    );
    expect(shown()).toBeUndefined();
  });

  it('a marking can be a form of its own', async () => {
    server.on('add-marcacoes', markings).on('ENTRADA_SAIDA', domain('E', 'S'));
    const { screen } = await openScreen(MarcacoesWfForm);
    await settled();
    await type('marcacaoHora', '08:30');
    expect(screen.form().value).toMatchObject({
      marcacaoHora: '08:30',
      marcacaoTipo: { value: 'E' },
    });
  });

  it('the code select offers its type’s codes, and words its own errors', async () => {
    @Component({
      selector: 'test-codes',
      imports: [AbsenceCodeSelect, ReactiveFormsModule],
      template:
        '<absence-code-select label="Código" required [formControl]="code" [provider]="type" />',
    })
    class Codes {
      readonly select = viewChild.required(AbsenceCodeSelect);
      readonly code = new FormControl<unknown>('');
      readonly type = new AbsenceTypeOption({
        codes: [
          { value: '1', MEANING: 'Um' },
          { value: '2', MEANING: 'Dois' },
        ],
      });
    }
    const { screen } = await openScreen(Codes);
    expect(await firstValueFrom(screen.select().failures)).toEqual(['Please enter a value']);
    await choose('Código', 'Dois');
    expect([screen.code.value, await firstValueFrom(screen.select().invalid)]).toEqual([
      { ID: '2', descricao: 'Dois' },
      false,
    ]);
  });

  it('the services’ further operations reach their procedures', async () => {
    const [work, tasks, swaps] = TestBed.runInInjectionContext(
      () => [inject(ExtraWorkService), inject(TasksService), inject(ScheduleSwapService)] as const,
    );
    server
      .on('get_task_regs', ok({ REGISTERS: { ID: '1' } }))
      .on('get_schedule_colab', ok({ Schedule: { Type: 'T', Code: 'D1' } }));

    await work.setChangePremioWfm('77', 'S');
    await work.changeFundamentacaoWF({
      toJsonData: () => ({ id: '77', dtFundamentacao: '2026-03-10' }),
    });
    await swaps.getCodTpFrom('2026-03-10');
    expect(sent('pv_premio_chamada')).toEqual(['S']);
    expect(
      server.requestsTo('api/gestaoTempo/acme/app/pt/extraWork/changeFundaWF')[0].body,
    ).toEqual({ id: '77', dtFundamentacao: '2026-03-10' });
    expect([swaps.getTpFrom(), swaps.getCodFrom()]).toEqual(['T', 'D1']);
    expect(await tasks.getTarefas('1007', 2026)).toEqual([{ ID: '1' }]);
    expect(await tasks.getTarefasById('1007', 2026, '7')).toHaveProperty('REGISTERS');
    expect(
      [{ data: { result: '1' } }, { errors: ['a', 'b'], success: 0, id: 3 }].map((reply) =>
        tasks.handlePostResponse(reply),
      ),
    ).toEqual([
      { status: '1', texto: 'result:1' },
      { status: 0, texto: 'a\r\nb\r\n', id: 3 },
    ]);
  });
});

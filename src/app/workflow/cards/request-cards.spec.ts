import { registerLocaleData } from '@angular/common';
import portuguese from '@angular/common/locales/pt-PT';
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import dayjs from 'dayjs';
import { TimegestEventsService } from '@app/timegest/events/events-service';
import { ExtraWorkService } from '@app/timegest/requests/extra-work/extra-work-service';
import { HttpApiService } from '@core/http/http-api-service';
import { httpError, ok, refused, settle, shownMessage } from '@testing/test-client';
import { lateReply, openScreen, setUpViews } from '@testing/test-views';
import { waitFor } from '@testing/wait-for';
import { Decisions } from '../decisions';
import { approvalAmount } from './approval-amount';
import { DisponibilidadeCard } from './disponibilidade-card';
import { AdvancedCard } from './expense-cards';
import { ExtraWorkJustification } from './extra-work-justification';
import { ExtraworkCard } from './extrawork-card';
import { RenovacaoContratoCard } from './renovacao-contrato-card';
import { AbsentCard, HolidayCard, MarcacaoCard, TaskCard, TrocaHorarioCard } from './time-cards';

registerLocaleData(portuguese, 'pt-PT');

/** Renders a card with a view that makes these keys visible. Each key is its own label. */
async function show(
  type: Type<unknown>,
  keys: string,
  card: object,
  domain: object[] = [],
  inputs = {},
) {
  const { server } = setUpViews({ FenwaFluxo_EW_Fund_Form: {} }, [
    Decisions,
    ExtraWorkService,
    TimegestEventsService,
  ]);
  server.on('domain/', ok({ values: domain }));
  const view = Object.fromEntries(
    keys.split(' ').map((key) => [key, { label: key, visible: true }]),
  );
  await openScreen(type, { card, viewConfig: { view, edit: {}, insert: {} }, ...inputs });
  return server;
}

const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];

/** The card's values as "label=value", with "_" for the placeholder of an empty one. */
const values = () =>
  all('view-field').map((field) => {
    const [label, value] = [...field.children].map((part) => part.textContent.trim());
    return `${label}=${field.querySelector('.kel-no-value') ? '_' : ''}${value}`;
  });

async function press(selector: string): Promise<void> {
  all(selector).at(-1)?.click();
  await settle();
  await settle();
}

describe('a request card', () => {
  const HOLIDAY = 'dataInicio diaIniFerias diaIniSubstituicao';
  const days = { DtStart: 'a', DtEnd: 'hidden', OldDtStart: 'b', NewDtStart: 'c' };

  it.each<[string, Type<unknown>, string, object, string[]]>([
    ['only the keys of its view', HolidayCard, HOLIDAY, days, ['dataInicio=a']],
    [
      'the old and new days of a substitution',
      HolidayCard,
      HOLIDAY,
      { ...days, Type: 'R' },
      ['diaIniFerias=b', 'diaIniSubstituicao=c'],
    ],
    [
      'each qualifier, empty or not',
      TaskCard,
      'horaFim',
      { Qualifiers: ['Obra', 'Fase'], Obra: 'X' },
      ['horaFim=_', 'Obra=X', 'Fase=_'],
    ],
    [
      'the hours of part of a day, which it writes as everywhere',
      AbsentCard,
      'dataInicio horaInicio horaFim',
      { DtStart: '2026/03/06', HourStart: '09:00', HourEnd: '10:30' },
      ['dataInicio=2026-03-06', 'horaInicio=09:00', 'horaFim=10:30'],
    ],
    ['no hours of whole days', AbsentCard, 'horaInicio horaFim', { HourStart: '' }, []],
    ['a qualifier that came alone', TaskCard, '', { Qualifiers: 'Obra', Obra: 'X' }, ['Obra=X']],
    [
      'a schedule by its code, and the placeholder before a zero',
      TrocaHorarioCard,
      'trocarHorarioCodigoTurno trocarHorarioCodigoSemanal trocarHorarioRegraF trocarHorarioMarcacoes',
      {
        HOR_TUR_DESC: 'T',
        HOR_SEMANA_PARA: 0,
        HOR_SEM_DESC: 'S',
        CD_FLEX_DES: 'F',
        NR_MARCACOES: 0,
      },
      ['trocarHorarioCodigoSemanal=S', 'trocarHorarioRegraF=_F', 'trocarHorarioMarcacoes=_0'],
    ],
    ['an advance’s currency', AdvancedCard, 'value', { VALUE: '', MOEDA: 'EUR' }, ['value=_EUR']],
    ['no empty trial period', RenovacaoContratoCard, 'periodoExperimental', { NOME: 'N' }, []],
  ])('shows %s', async (_, type, keys, card, expected) => {
    await show(type, keys, card);
    expect(values()).toEqual(expected);
  });

  it('shows the texts of its codes', async () => {
    const domain = [{ value: 'S', meaning: 'Saída' }];
    await show(MarcacaoCard, 'marcacaoTipo', { ENTRADA_SAIDA: 'S' }, domain);
    expect(values()).toEqual(['marcacaoTipo=Saída']);
  });

  it.each([
    [1234.5, '1\u00a0234,50'],
    ['12.5', '12,50'],
    ['1.234,5', '1\u00a0234,50'],
    ['0,125', '0,125'],
    [1.23456, '1,235'],
    [0, '0,00'],
    ['', ''],
    ['n/d', 'n/d'],
  ])('writes the amount %j as %j', (amount, text) => expect(approvalAmount(amount)).toBe(text));
});

describe('the extra-work card', () => {
  const KEYS = 'ativarPremioChamada inativarPremioChamada editFundamentacao';

  it.each([
    [{ Type: 'T', PremioChamada: 'S', Status: 'APR' }, ['inativarPremioChamada']],
    [
      { Type: 'T', PremioChamada: 'N', Status: 'PEN' },
      ['ativarPremioChamada', 'editFundamentacao'],
    ],
    [{ Type: 'B', PremioChamada: 'S', Status: 'APR' }, []],
  ])('has a menu for %j', async (card, entries) => {
    await show(ExtraworkCard, KEYS, card);
    await press('record-card button');
    expect(all('[role=menu]')).toHaveLength(1);
    expect(all('[role=menuitem]').map((item) => item.textContent.trim())).toEqual(entries);
  });

  it('starts no edit from a justification that may have changed since', async () => {
    const card = { Type: 'B', Status: 'PEN', Fundamentacao: 'antes' };
    const server = await show(ExtraworkCard, KEYS, card, [], { id: '901' });
    server.on('changeFundaWF', httpError(504)).on('get_extrawork_list', httpError(500));
    const dialogs = TestBed.inject(MatDialog);
    const edited = async () => {
      await press('record-card button');
      await press('[role=menuitem]');
      const text = dialogs.openDialogs[0]?.componentInstance.data.content.fundamentacao;
      TestBed.inject(HttpApiService).post('changeFundaWF', {}, { write: true }).subscribe();
      await settle();
      dialogs.closeAll();
      await waitFor(() => !dialogs.openDialogs.length);
      return text;
    };
    expect(await edited()).toBe('antes');
    expect(await edited()).toBeUndefined();
    const changed = { ...card, Fundamentacao: 'depois' };
    server.on('get_extrawork_list', ok({ ExtraWork: { 901: changed } }));
    expect(await edited()).toBe('depois');
  });

  it('offers no change during another one or the decision, and says why', async () => {
    const card = { Type: 'T', PremioChamada: 'S', Status: 'PEN' };
    const server = await show(ExtraworkCard, KEYS, card, [], { id: '901' });
    const { reply, answer } = lateReply<object>();
    server.on('change_premio', reply).on('get_extrawork_list', ok({ ExtraWork: { 901: card } }));
    const offered = () => all('[role=menuitem]').map((item) => item.textContent.trim());
    await press('record-card button');
    await press('[role=menuitem]:first-child');
    await press('app-confirmation-dialog button');
    await press('record-card button');
    expect(offered()).toEqual(['A alterar o pedido…']);
    answer(refused());
    await waitFor(() => expect(offered()).toHaveLength(2));
    const decision = lateReply<void>();
    onTestFinished(() => decision.answer());
    void TestBed.inject(Decisions).hold([{ id: 0 }], () => decision.reply);
    await waitFor(() => expect(offered()).toEqual(['A enviar a decisão…']));
  });

  it.each([
    ['2026/03/01', '2026-03-01'],
    ['', dayjs().format('YYYY-MM-DD')],
  ])('saves the justification of %j for %s', (day, saved) => {
    expect(new ExtraWorkJustification({ id: 9, dt_fundamentacao: day }).toJsonData()).toEqual({
      id: '9',
      dtFundamentacao: saved,
      fundamentacao: '',
      tpPlaneamento: '',
    });
  });
});

describe('the availability card', () => {
  it.each([
    ['the rejection is refused', refused('Não pode'), 'Não pode'],
    ['the rejected record is not found again', ok('Feito'), 'submitSuccessMsg'],
  ])('keeps its record when %s', async (_, reply, message) => {
    const server = await show(DisponibilidadeCard, 'menuReject obs submitSuccessMsg', {
      id: 7,
      obs: 'a',
    });
    server.on('rejDispRecord', reply).on('getDispRecords', ok([]));
    await press('record-card button');
    await press('[role=menuitem]');
    await press('#confirmRejDispRec button');
    expect(server.requestsTo('rejDispRecord')[0].body).toEqual({ recordIds: ['7'] });
    expect([await shownMessage(), values()]).toEqual([message, ['obs=a']]);
  });
});

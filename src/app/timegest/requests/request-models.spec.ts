import dayjs from 'dayjs';
import type { CalendarSelection } from '@framework/calendar/state/calendar-selection';
import { dayOfKey, utcDate } from '@framework/calendar/state/days';
import { DomainValue } from '@framework/lookups/domains/domain-value';
import { dateMask, ISO_MASK } from '@framework/values/date-formats';
import { AbsenceRequest } from './absences/absence-request';
import { ExtraWorkRequest, ExtraWorkRequestItem } from './extra-work/extra-work-request';
import { periodsOf, stepTitle } from './frame/request-rows';
import { HolidayChange, HolidayRequest, HolidaySwapForm } from './holidays/holiday-requests';
import { MarkingRequest, MarkingRequestItem } from './markings/marking-request';
import { ScheduleSwapItem, ScheduleSwapRequest } from './schedule-swap/schedule-swap-request';
import { TaskQualifierField, TaskRequest } from './tasks/task-request';

const [dataInicio, dataFim] = [dayjs('2026-03-10'), dayjs('2026-03-11')];
const days = { dataInicio, dataFim };
const file = new File(['x'], 'a.pdf');
const qualifier = (ID: string, ...values: string[]) =>
  new TaskQualifierField(
    { ID },
    values.map((ID) => ({ ID })),
    0,
  );

function swapRequest() {
  const row = {
    DATA_INICIO: dataInicio,
    DATA_FIM: dataFim,
    DATA_COMUNICACAO: dataInicio,
    TIPO: 'T',
    CODIGO: { CdHor: 'N2' },
    MARCACOES: 0,
  };
  const request = new ScheduleSwapRequest([new ScheduleSwapItem(row)]);
  request.horarioFrom = [new ScheduleSwapItem({ TIPO: 'S', CODIGO: 'D1' })];
  return request;
}

beforeEach(() => dateMask.set('DD-MM-YYYY'));
afterEach(() => dateMask.set(ISO_MASK));

describe('what a request sends', () => {
  it.each<[string, { toData(employee: string): FormData }, string]>([
    [
      'holidays',
      new HolidayRequest([days, { dataInicio }]),
      `pv_data_inicio=10-03-2026 pv_data_fim=11-03-2026 pv_cad_nre=7
       pv_data_inicio=10-03-2026 pv_data_fim= pv_cad_nre=7`,
    ],
    [
      'a swap of Friday to Tuesday, whose Monday was swapped before',
      new HolidaySwapForm({
        dataIniHol: dayjs('2026-03-06'),
        dataFimHol: dataInicio,
        replaceDays: ['2026-03-09'],
      }),
      `parr_cad_nre=7 parr_date_orig=2026-03-06 parr_date_new=2026-03-06
       parr_cad_nre=7 parr_date_orig=2026-03-10 parr_date_new=2026-03-10`,
    ],
    ['a swap without its last day', new HolidaySwapForm({ dataIniHol: dataInicio }), ''],
    [
      'absences',
      new AbsenceRequest([
        {
          ...days,
          codigo: { ID: '60', MEANING: '' },
          holidays: [{ DtStart: 'a' }, { DtStart: 'b' }],
          upload: [file],
          descricao: 'Prova',
        },
        { horaInicio: '09:00', codigo: 'typed' },
      ]),
      `pv_date_start=10-03-2026 pv_date_end=11-03-2026 pv_time_start= pv_time_end= pv_obs= pv_absent_id=60
       pv_hol_day=a pv_hol_day=b pv_desc_doc=Prova parr_doc=a.pdf pv_cad_nre=7
       pv_date_start= pv_date_end= pv_time_start=09:00 pv_time_end= pv_obs= pv_absent_id=
       pv_hol_day= pv_desc_doc= pv_cad_nre=7`,
    ],
    [
      'extra work',
      new ExtraWorkRequest([
        {
          ...new ExtraWorkRequestItem({
            ...days,
            motivoTrabalhoSuplementarId: '8',
            tipoTrabalhoSuplementarId: 'T',
            contaImputacao: { ID: '5', VALUE: '' },
            dt_despacho: dataFim,
            displacement: 'Y',
          }),
          artigo: 'A1',
          premio: new DomainValue({ value: 'S' }),
          tipoPlan: new DomainValue({ value: 'E' }),
        },
        {},
      ]),
      `pv_dt_ini=10-03-2026 pv_dt_end=11-03-2026 pv_hr_ini= pv_hr_end= pv_obs= pv_motivo=8 pv_tipo=T
       pv_conta_imputacao=5 pv_artigo=1 pv_premio_chamada=S pv_cad_nre=7 pv_despacho= pv_dt_despacho=11-03-2026
       pv_fundamentacao= pv_dt_fundamentacao= pv_displacement=Y pv_tipo_plan=E
       pv_dt_ini= pv_dt_end= pv_hr_ini= pv_hr_end= pv_obs= pv_motivo= pv_tipo=
       pv_conta_imputacao= pv_artigo=2 pv_premio_chamada=N pv_cad_nre=7 pv_despacho= pv_dt_despacho=
       pv_fundamentacao= pv_dt_fundamentacao= pv_displacement=`,
    ],
    [
      'a task, of whose qualifiers one has no value',
      new TaskRequest([
        {
          ...days,
          tarefas: { ID: '7' },
          upload: [file],
          qualificadores: [qualifier('1', '101'), qualifier('2'), qualifier('3', '301')],
        },
      ]),
      `parr_cad_nre=7 parr_task_id=7 parr_date_start=10-03-2026 parr_date_end=11-03-2026 parr_time_start=
       parr_time_end= parr_nr_min_imput= parr_obs= parr_desdobr= parr_desc_doc= parr_doc=a.pdf
       parr_task_param_id=1 parr_qual=101 parr_task_param_id=3 parr_qual=301 parr_nr_qualif=2`,
    ],
    [
      'a schedule swap',
      swapRequest(),
      `parr_cad_nre=7 parr_dt_start=10-03-2026 parr_dt_end=11-03-2026 parr_prem_change= parr_cod_to=N2
       parr_cod_from=D1 parr_marcacoes=0 parr_marcacoes_max= parr_tp_to=T parr_tp_from=S parr_cd_flex=
       parr_dt_com=10-03-2026 parr_obs=`,
    ],
    [
      'markings',
      new MarkingRequest([
        new MarkingRequestItem({ data: dataInicio, hora: '08:30', tipoValue: 'E' }),
        {},
      ]),
      `pv_cad_nre=7 pv_mark_date=10-03-2026 pv_mark_type=E pv_mark_hour=08:30
       pv_mark_date= pv_mark_type= pv_mark_hour=`,
    ],
  ])('for %s', (_, request, parts) => {
    const sent: string[] = [];
    request
      .toData('7')
      .forEach((value, name) => sent.push(`${name}=${value instanceof File ? value.name : value}`));
    expect(sent).toEqual(parts.split(/\s+/).filter(Boolean));
  });

  it('as a query: a change of holidays ignores the mask, a single swap has a premium flag', () => {
    expect(new HolidayChange(days).toData('7')).toMatchObject({
      pv_date_in_end: '2026-03-11',
      pv_date_out_start: '',
    });
    expect(swapRequest().toParams()).toMatchObject({
      pv_dt_end: '11-03-2026',
      pv_prem_change: 'N',
      pv_cod_from: 'D1',
    });
  });
});

describe('the rows of a selection', () => {
  it.each([
    [undefined, undefined, '', ''],
    ['09:00', '11:00', '09:00', '12:00'],
    ['22:00', '23:30', '22:00', '00:30'],
  ])(
    'hold the local day, and turn the cells %s to %s into "%s" to "%s"',
    (first, last, horaInicio, horaFim) => {
      const day = { date: utcDate(dayOfKey('20260310')) };
      const [period] = periodsOf([
        [
          { day, hour: first },
          { day, hour: last },
        ],
      ] as CalendarSelection);
      const noon = dataInicio.hour(12);
      expect(period).toEqual({ dataInicio: noon, dataFim: noon, horaInicio, horaFim });
    },
  );

  it('are numbered in the user’s language', () => {
    expect([stepTitle(1, 'período', 'pt'), stepTitle(21, 'period', 'en')]).toEqual([
      '2º período',
      '22nd period',
    ]);
  });
});

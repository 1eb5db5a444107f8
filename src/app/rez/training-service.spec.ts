import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { ReadFailure } from '@core/http/read-failure';
import { httpError, ok, refused, settle, shownMessage } from '@testing/test-client';
import { waitFor } from '@testing/wait-for';
import { setUpViews } from '@testing/test-views';
import { TrainingEvaluation } from './training-evaluation';
import { TrainingService } from './training-service';
import view from './viewconfigs/pt/group-formacoes-avaliacao.viewconfig.json';

function setUp() {
  const { server } = setUpViews({ FenwaRezGroupFormacoesAvaliacao: view });
  return { server, training: TestBed.inject(TrainingService) };
}

const buttons = () => [...document.querySelectorAll<HTMLElement>('app-avaliacao-dialog button')];

async function openEvaluations(reply: object) {
  const { server, training } = setUp();
  server.on('api/rez/acme/app/pt/avaliacoes/a%2Fb', reply);
  const navigate = vi.spyOn(TestBed.inject(Router), 'navigate').mockResolvedValue(true);
  const done = training.getAvaliacoes('a/b', '/questions');
  await waitFor(() => expect(buttons().at(0)?.textContent).toContain('Cancelar'));
  return { training, navigate, done };
}

describe('TrainingService', () => {
  it.each<[string, string, (training: TrainingService) => Promise<unknown>]>([
    ['plan_plans?pv_cad_nre=1007&pv_role=F', 'PLANOS', (it) => it.getPlanos('F')],
    ['inst_action?pv_cad_nre=1007&pv_id_plan=2&pv_role=F', 'ACOES', (it) => it.getAcoes(2, 'F')],
    ['resum_action?pv_action_id=2', 'ACTION_RESUME', (it) => it.getResumeAcoes(2)],
    ['evaluation_info?pv_evaluation_id=2', 'Evaluation', (it) => it.getResumeEvalFormByKey(2)],
    ['ss_emp?pv_sessao_emp_id=2', 'SS_EMP_RESUME', (it) => it.getResumeSsEmpByKey(2)],
  ])('reads %s', async (address, key, read) => {
    const { server, training } = setUp();
    server.on(address, ok({ [key]: [{ ID: 1 }] }));
    expect(await read(training)).toEqual([{ ID: 1 }]);
  });

  it('gives no sessions after a refusal, but rejects if they could not be read', async () => {
    const { server, training } = setUp();
    server.on('rez_', refused());
    expect(await training.getSessoes(2)).toEqual([]);
    server.on('rez_', httpError(0));
    await expect(training.getSessoes(2)).rejects.toThrow(ReadFailure);
    expect(await training.getPlanos('F')).toEqual([]);
  });

  it('sends the answers as a text, to an address that the id cannot change', async () => {
    const { server, training } = setUp();
    const evaluation = new TrainingEvaluation({ id: 'a/b?', formulario: { idFormulario: 3 } });
    server.on('responder', ok());
    await training.responderAvaliacao(evaluation, true, false);
    await training.responderAvaliacao(evaluation, false, true);
    const checklist =
      '{"codigoFormulario":"","respostas":[],"idFormulario":3,"perguntas":0,"finalizar":false}';
    expect(server.requestsTo('avaliacoes/responder/a%2Fb%3F').map(({ body }) => body)).toEqual([
      { avaliacao: { checklist } },
      {},
    ]);
  });
});

describe('the evaluation dialog', () => {
  it.each([
    [[], []],
    [['C'], ['Começar']],
    [['P'], ['Recomeçar', 'Continuar']],
    [['F', 'P'], ['Ver']],
  ])('offers for the states %j: %j', async (states, labels) => {
    await openEvaluations(ok(...states.map((status) => ({ status }))));
    expect(buttons().map((button) => button.textContent.trim())).toEqual(['Cancelar', ...labels]);
  });

  it('counts the answers that are set, and goes on in the chosen mode', async () => {
    const respostas = [[{ value: 'a' }, { value: 0 }], [{ value: 2 }, { value: true }, {}], []];
    const { training, navigate, done } = await openEvaluations(
      ok({ status: 'P', formulario: { perguntas: 10, respostas } }, { status: 'C' }),
    );
    await settle();
    const bars = [...document.querySelectorAll('mat-progress-bar')];
    expect(
      bars.map((bar) => [bar.getAttribute('aria-valuenow'), bar.parentElement?.textContent.trim()]),
    ).toEqual([
      ['30', '3/10'],
      ['0', '0/0'],
    ]);
    buttons().at(-1)?.click();
    await done;
    expect([training.getAvaliacaoMode(), training.getPrevRoute()]).toEqual(['edit', '/']);
    expect(navigate).toHaveBeenCalledWith(['/questions']);
  });

  it('does not open after a refusal', async () => {
    const { server, training } = setUp();
    server.on('avaliacoes', refused('Já fechou'));
    await training.getAvaliacoes(1, '/questions');
    expect([await shownMessage(), buttons()]).toEqual(['Já fechou', []]);
  });
});

import { TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { httpError, ok, refused, setUpClient } from '@testing/test-client';
import { WorkflowService } from './workflow-service';

const MODEL = { id: 11, name: 'Férias' };
const TYPE = { id: 21, id_model: 11, name: 'Chefia', count: 1 };

function start() {
  const { server } = setUpClient();
  const auth = TestBed.inject(AuthService);
  void auth.setAuthUser({ userId: 7 });
  return { server, auth, workflow: TestBed.inject(WorkflowService) };
}

type Read = (workflow: WorkflowService) => Promise<unknown>;

describe('WorkflowService', () => {
  // prettier-ignore
  it.each<[string, string, Read, unknown]>([
    ['get_wfm_models_pen_user?pn_login_id=7', 'models', (w) => w.getModelos(), undefined],
    ['get_wfm_models_pen_user?pn_login_id=7', 'models', (w) => firstValueFrom(w.getModelosObs()), []],
    ['get_wfm_activities_pen_user?pn_login_id=7&pn_wfm_model_id=11', 'activities', (w) => firstValueFrom(w.getActivityTypesObs(MODEL)), []],
    ['get_wfm_ins_activ_pen_user?pv_login_id=7&pv_wfm_model_id=11&pv_wfm_act_id=21&pv_id=', 'ins_activities', (w) => w.getActivities(TYPE), []],
    ['get_own_wfm_current_processes?pv_login_id=7&pv_wfm_model_id=11&pv_id=', 'ins_activities', (w) => w.getProcessosCorrentes(MODEL), []],
    ['get_own_wfm_finished_processes?pv_login_id=8&pv_wfm_model_id=11&pv_wfm_status=APR', 'ins_activities', (w) => w.getFinalizados(8, MODEL, 'APR'), undefined],
    ['get_all_wfm_models?pv_login_id=7&pv_type=M&pv_what=C', 'models', (w) => w.getModelosFluxos(), undefined],
    ['get_all_wfm_models?pv_login_id=7&pv_type=M&pv_what=F', 'models', (w) => w.getModelosFluxosFinalizados(), undefined],
    ['get_wfm_proc_documents?pv_ins_mdl_id=501', 'documents', (w) => w.getWfmDocuments(501), undefined],
    ['get_wfm_mdl_attrs_view?pv_mdl_id=11', 'view', (w) => w.getDynamicWfAttributes(11), undefined],
  ])('reads %s', async (call, key, read, whenRefused) => {
    const { server, workflow } = start();
    server.on('wfui', ok({ [key]: [{ id: 1 }] }));
    expect(await read(workflow)).toMatchObject([{ id: 1 }]);
    expect(server.requests[0].url.split('_json.')[1]).toBe(call);

    server.on('wfui', refused());
    expect(await read(workflow)).toEqual(whenRefused);
  });

  it('pairs actions with activities, and sends nothing without either', async () => {
    const { server, workflow } = start();
    server.on('set_wfm_actions', ok({ data: { result: '1' } }));
    await expect(workflow.setWfInsActivitiesActions([], [101])).rejects.toBeUndefined();

    const reply = await workflow.setWfInsActivitiesActions([7, 9], [101, 102]);
    expect(reply?.data?.result).toBe('1');
    expect(server.requests.map(({ url }) => url.split('?')[1])).toEqual([
      'parr_id_actions=7&parr_id_actions=9&parr_id_ins_act=101&parr_id_ins_act=102&pn_login_id=7&pv_ins_comments=',
    ]);
  });

  it('sorts the finished processes of all statuses by minute, whatever fails', async () => {
    const { server, workflow } = start();
    server
      .on('get_domain_values', ok({ values: ['APR', 'CAN', 'REJ'].map((value) => ({ value })) }))
      .on('status=APR', ok({ ins_activities: [{ date: '2026-03-02T10:40:00' }] }))
      .on('status=CAN', refused())
      .on('status=REJ', ok({ ins_activities: [{ date: '2026-03-02T10:05:00' }] }));
    expect(await workflow.getProcessosTerminados(MODEL)).toMatchObject([
      { status: 'REJ', orderid: '202603021005' },
      { status: 'APR', orderid: '202603021040' },
    ]);
  });

  it('takes the details of a key from the last entry of its history', async () => {
    const { server, workflow } = start();
    server.on('id=501', ok({ Historic: [{ Order: 2 }, { Order: 1 }] }));
    server.on('id=502', refused()).on('id=503', httpError(500));
    expect(await workflow.getDetalhes('501:900')).toMatchObject({ Order: 1, insModel: '501' });
    expect(await workflow.getDetalhes('502:900')).toEqual({});
    expect(await workflow.getDetalhes('503:900')).toEqual({});
    expect(await workflow.getDetalhesEspecificos('501:900:x')).toBe('900');
  });

  it('counts for the user who asked: 0 after a refusal, and as before without an answer', async () => {
    const { server, auth, workflow } = start();
    const count = async (reply: object, meanwhile = () => {}) => {
      server.on('get_wfui_info', reply);
      const counting = workflow.actualizaNumActivities();
      meanwhile();
      await counting;
      return auth.getAuthUser().actPend;
    };
    expect(await count(ok({ ActPend: 3 }))).toBe(3);
    expect(await count({ error: 'Bad gateway' })).toBe(3);
    expect(await count(refused())).toBe(0);
    expect(await count(ok({ ActPend: 3 }), () => auth.setAuthUser({ userId: 8 }))).toBeFalsy();
  });
});

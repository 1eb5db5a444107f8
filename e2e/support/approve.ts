import { expect } from '@playwright/test';
import { SAMPLE_PASSWORD } from '../../hr-server/data/people';
import type { HrServer } from '../../hr-server/server';
import type {
  WorkflowActivity,
  WorkflowActivityType,
  WorkflowModel,
} from '../../src/shell/workflow/workflow-records';

/** The employee's manager, in a session of their own, approves all that the employee has pending. */
export const approve = (hr: HrServer, login = 'beatriz') => decide(hr, login, 0);

export const reject = (hr: HrServer, login = 'beatriz') => decide(hr, login, 1);

async function decide(hr: HrServer, login: string, actionIndex: number): Promise<void> {
  const employee = hr.acme.person(login)!;
  const manager = hr.acme.person(employee.manager ?? login)!;

  async function call<T>(path: string, init: RequestInit): Promise<T> {
    const reply = (await (await fetch(hr.url + path, init)).json()) as { message: T[] };
    expect(reply).toMatchObject({ status: 1 });
    return reply.message[0];
  }
  const { jwt } = await call<{ jwt: string }>('auth/acme/web/login', {
    method: 'POST',
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ user: manager.login, password: SAMPLE_PASSWORD }),
  });
  const ask = <T>(procedure: string, query: string) =>
    call<T>(`wfui_service_json.${procedure}?${query}`, { headers: { Authorization: jwt } });

  const who = `pn_login_id=${manager.id}`;
  const decisions: string[] = [];
  const { models } = await ask<{ models: WorkflowModel[] }>('get_wfm_models_pen_user', who);
  for (const model of models) {
    const { activities } = await ask<{ activities: WorkflowActivityType[] }>(
      'get_wfm_activities_pen_user',
      `${who}&pn_wfm_model_id=${model.id}`,
    );
    const { ins_activities } = await ask<{ ins_activities: WorkflowActivity[] }>(
      'get_wfm_ins_activ_pen_user',
      `pv_login_id=${manager.id}&pv_wfm_model_id=${model.id}&pv_wfm_act_id=${activities[0].id}`,
    );
    for (const { id, actions } of ins_activities.filter((it) => it.user_key === employee.code)) {
      decisions.push(`parr_id_actions=${actions[actionIndex].id}&parr_id_ins_act=${id}`);
    }
  }
  expect(decisions, `pending requests of ${login}`).not.toEqual([]);
  await ask('set_wfm_actions', [who, ...decisions].join('&'));
}

import { approvalsOf, MANAGER, type Model } from '../hr-server/approvals';
import { expect, test } from './support/journey';

test('a request takes effect after its last stage, and stays pending if that fails', ({ hr }) => {
  const [rui, manuel, alice, sofia] = ['rui', 'manuel', 'alice', 'sofia'].map((login) =>
    hr.acme.person(login)!,
  );
  const endings: string[] = [];
  const model: Model = {
    id: 999,
    code: 'TRIAL',
    name: ['Ensaio', 'Trial'],
    stages: [MANAGER, { name: ['Direção', 'Board'], assignees: () => [alice, sofia] }],
    apply(_, { change }) {
      if (change['what'] === 'too much') throw new Error('refused');
      endings.push(`applied ${change['what']}`);
    },
    reject: (_, { change }) => void endings.push(`rejected ${change['what']}`),
  };
  const approvals = approvalsOf(hr.acme);
  const [fair, greedy] = ['a day', 'too much'].map((what) =>
    approvals.propose({ model, employee: rui, change: { what } }),
  );

  for (const process of [fair, greedy]) approvals.decide(process, 'APR', manuel);
  expect(endings).toEqual([]);
  expect(approvals.waitingFor(manuel)).not.toContain(fair);
  expect(approvals.waitingFor(sofia)).toContain(fair);

  approvals.decide(fair, 'APR', sofia);
  expect(() => approvals.decide(greedy, 'APR', alice)).toThrow('refused');
  expect(approvals.pending(model)).toEqual([greedy]);
  approvals.decide(greedy, 'REJ', alice);
  expect(endings).toEqual(['applied a day', 'rejected too much']);
});

test('a request whose reply is lost has taken effect, and the next one gets its reply', async ({
  hr,
}) => {
  const signIn = () =>
    fetch(`${hr.url}auth/acme/web/login`, {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify({ user: 'rui', password: 'Segredo1' }),
    }).then((reply) => reply.json());
  hr.disturb('login', { lose: true, times: 1 });
  await expect(signIn()).rejects.toThrow();
  expect(hr.acme.sessions.size).toBe(1);
  expect(await signIn()).toMatchObject({ status: 1 });
});

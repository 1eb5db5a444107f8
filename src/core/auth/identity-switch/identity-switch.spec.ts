import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import { ANA, byId, click, RUI, setUpSignedIn, type } from '@testing/signed-in';
import { ok, refused, settle } from '@testing/test-client';
import { waitFor } from '@testing/wait-for';
import { GuidedTour } from '../../tour/tour-step';
import { KelKelNgAuthAssessoriaForm } from './assessoria-form';
import { KelNgAuthSuperDialog } from './super-user-dialog';
import { KelNgAuthSuperForm } from './super-user-form';

async function pickFirst(field: string) {
  await settle();
  byId(field).focus();
  await click(field);
  await click(document.querySelector('mat-option')?.id ?? '');
}

async function openDialog() {
  const client = setUpSignedIn();
  client.server.on('users', ok([RUI])).on('superUser', ok(RUI));
  TestBed.inject(MatDialog).open(KelNgAuthSuperDialog);
  await pickFirst('auth-super-user');
  return client;
}

describe('the user pickers', () => {
  afterEach(() => vi.useRealTimers());

  it('search half a second after the last key, and not for a pick', async () => {
    const { server } = await openDialog();
    vi.useFakeTimers();
    for (const text of ['ru', 'rui']) {
      Object.assign(byId('auth-super-user'), { value: text }).dispatchEvent(new Event('input'));
      await vi.advanceTimersByTimeAsync(499);
    }
    await vi.advanceTimersByTimeAsync(1);
    expect(server.requests.map(({ url }) => new URL(url).searchParams.get('search'))).toEqual([
      '',
      'rui',
    ]);
  });

  it.each([
    ['confirming', 205, () => click('auth-super-submit')],
    ['cancelling', 101, () => click('auth-super-cancel')],
    [
      'a tour that moves on',
      101,
      () => TestBed.inject(GuidedTour).send('auth-super-close', 'next'),
    ],
  ])('after a pick, %s closes the dialog as user %i', async (_, userId, act) => {
    const { auth } = await openDialog();
    await act();
    await settle();
    expect([byId('auth-super-user'), auth.getAuthUserVal('userId')]).toEqual([null, userId]);
  });

  it('select the only match, even after an Enter before the reply', async () => {
    const { auth } = await openDialog();
    await type('auth-super-user', 'rui');
    byId('auth-super-user').dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
    await waitFor(() => expect(byId('auth-super-user').value).toBe('2005 - Rui Dois'));
    await click('auth-super-submit');
    await settle();
    expect(auth.getAuthUserVal('userId')).toBe(205);
  });

  it('select nobody after an Enter if the search fails', async () => {
    const { server } = await openDialog();
    await click('auth-super-cancel');
    // `AuthService` still has the first dialog's list, and returns it when a search fails.
    server.on('users', new Promise(() => {})).on('search=eva', refused());
    TestBed.inject(MatDialog).open(KelNgAuthSuperDialog);
    await settle();
    await type('auth-super-user', 'eva');
    byId('auth-super-user').dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }));
    await waitFor(() => expect(server.requestsTo('search=eva')).toHaveLength(1));
    await settle();
    expect(byId('auth-super-user').value).toBe('eva');
  });

  it('select the text of the picked name, so that typing replaces it', async () => {
    await openDialog();
    await click('auth-super-user');
    const { value, selectionStart, selectionEnd } = byId('auth-super-user');
    expect(value.slice(selectionStart!, selectionEnd!)).toBe('2005 - Rui Dois');
  });

  it('accept a typed full name as a choice, but no other text', async () => {
    const { auth } = await openDialog();
    const submit = () => byId('auth-super-submit') as unknown as HTMLButtonElement;
    await type('auth-super-user', 'Eva');
    await click('auth-super-submit');
    expect(byId('auth-super-user').value).toBe('Eva');
    expect(auth.getAuthUserVal('userId')).toBe(101);

    await type('auth-super-user', 'rui dois');
    await waitFor(() => expect(submit().disabled).toBe(false));
    byId('auth-super-user').blur();
    await settle();
    expect(byId('auth-super-user').value).toBe('2005 - Rui Dois');
    await click('auth-super-submit');
    await settle();
    expect(auth.getAuthUserVal('userId')).toBe(205);
  });

  it('keep the picked user when the reply to an earlier text comes late', async () => {
    const { server } = await openDialog();
    server.on('users', ok([RUI, ANA]));
    await type('auth-super-user', 'Ana Um');
    await click(document.querySelector('mat-option')?.id ?? '');
    await waitFor(() => expect(server.requestsTo('search=Ana')).toHaveLength(1));
    await settle();
    await click('auth-super-submit');
    expect(server.requestsTo('superUser')[0].body).toEqual({ superUserId: '205' });
  });

  it.each([
    {
      form: KelNgAuthSuperForm,
      kind: 'super',
      acting: { superId: 101 },
      leave: 'auth-super-unsuper',
      sent: [{ superUserId: '205' }, { superUserId: '101' }],
    },
    {
      form: KelKelNgAuthAssessoriaForm,
      kind: 'assessoria',
      acting: { assessorId: 101 },
      leave: 'auth-assessoria-exit',
      sent: [
        { loginId: '205', exit: false },
        { loginId: '205', exit: true },
      ],
    },
  ])('inside a screen switch to $kind and back', async ({ form, kind, acting, leave, sent }) => {
    const { server, auth, router } = setUpSignedIn({ ...ANA, assessorId: 0 });
    server.on('auth/', ok({ ...RUI, ...acting })).on('users', ok([RUI]));
    auth.setSuperOptions({ displayAspectAC: '#n# (#c#)' });
    TestBed.createComponent<unknown>(form);
    await pickFirst(`auth-${kind}-user`);
    expect([byId(`auth-${kind}-user`).value, byId(leave)]).toEqual(['Rui Dois (2005)', null]);

    await click(`auth-${kind}-submit`);
    expect(router.url).toBe('/fenwa');
    await click(leave);
    expect(server.requests.flatMap(({ body }) => body ?? [])).toEqual(sent);
  });
});

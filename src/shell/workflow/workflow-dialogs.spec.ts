import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import { firstValueFrom } from 'rxjs';
import english from '../../app/framework/history/viewconfigs/en/historicoDialog.viewconfig.json';
import { APP_VIEW_CONFIG } from '@framework/view-config/view-registry';
import { refused, setUpClient, settle } from '@testing/test-client';
import { waitFor } from '@testing/wait-for';
import { appViewConfig } from '../view-files';
import { HistoricDialogComponent } from './historic/historic-dialog';
import { SubmissionDialogComponent } from './submission/submission-dialog';

const shown = (selector: string) =>
  document.querySelector<HTMLElement>(`mat-dialog-container ${selector}`);

describe('the question before an action', () => {
  const view = {
    actionTitle: { label: 'Decisão' },
    actionMessage: { label: 'Quer ##NAME##' },
    actionSubMessage: { label: '##N## pedidos' },
    actionObs: { label: 'Observações' },
    actionCancelBtn: { label: 'Não' },
    actionConfirmBtn: { label: 'Sim' },
  };

  it.each([
    [{ nregistos: 1 }, 'Quer pagar $&?', 'last', { status: 1, observacoes: 'Visto' }],
    [{ nregistos: 3 }, 'Quer pagar $& 3 pedidos?', 'first', { status: -1, observacoes: '' }],
    [
      { nregistos: 1, noInput: true, action: 'sair?' },
      'Quer sair?',
      'last',
      { status: 1, observacoes: '' },
    ],
  ])('with %j asks "%s"', async (more, question, button, result) => {
    setUpClient();
    const data = { viewConfig: { view }, action: 'pagar $&', ...more };
    const dialog = TestBed.inject(MatDialog).open(SubmissionDialogComponent, { data });
    const answer = firstValueFrom(dialog.afterClosed());
    await settle();
    expect(shown('p')?.textContent).toBe(question);

    const comment = shown('textarea');
    if (comment) Object.assign(comment, { value: 'Visto' }).dispatchEvent(new Event('input'));
    shown(`button:${button}-of-type`)?.click();
    expect(await answer).toEqual(result);
  });

  it.each([
    ['closes at once without a comment', '', [null, null]],
    ['asks before a typed comment goes', 'Visto', ['Visto', 'Sair sem gravar?']],
  ])('left by a click beside it, %s', async (_, typed, [kept, asked]) => {
    setUpClient();
    const data = { viewConfig: { view }, action: 'pagar', nregistos: 1 };
    TestBed.inject(MatDialog).open(SubmissionDialogComponent, { data });
    await settle();
    const comment = shown('textarea');
    if (typed) Object.assign(comment!, { value: typed }).dispatchEvent(new Event('input'));
    document.querySelector<HTMLElement>('.cdk-overlay-backdrop')?.click();
    await settle();
    const box = document.querySelector('textarea');
    const question = document.querySelector('[role=alertdialog] h2');
    expect([box?.value ?? null, question?.textContent?.trim() ?? null]).toEqual([kept, asked]);
  });
});

describe('the history of a process', () => {
  it('is empty when it cannot be read', async () => {
    const { server } = setUpClient({ locale: 'en' }, [
      { provide: APP_VIEW_CONFIG, useValue: appViewConfig, multi: true },
    ]);
    server.on('/en/historicoDialog', english).on('get_wfm_proc_historic', refused());
    TestBed.inject(MatDialog).open(HistoricDialogComponent, { data: { modelId: 501 } });
    await waitFor(() => shown('.kel-no-data'));
    expect(shown('mat-dialog-content')?.textContent).toBe('No history to show.');
  });
});

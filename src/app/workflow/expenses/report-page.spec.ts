import { registerLocaleData } from '@angular/common';
import portuguese from '@angular/common/locales/pt-PT';
import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import { Router } from '@angular/router';
import { ExpensesService } from '@app/expenses/expenses-service';
import { HttpApiService } from '@core/http/http-api-service';
import { UserSession } from '@core/user-session';
import { FileMobileService } from '@framework/files/file-mobile-service';
import { WorkflowService } from '@shell/workflow/workflow-service';
import { httpError, ok, refused, settle, shownMessage } from '@testing/test-client';
import { lateReply, openScreen, setUpViews } from '@testing/test-views';
import { waitFor } from '@testing/wait-for';
import { APPROVAL_VIEW } from '../approval/workflow-detail-base';
import { Decisions } from '../decisions';
import markingsView from '../viewconfigs/pt/detalhe-despesas-marcacoes.viewconfig.json';
import reportView from '../viewconfigs/pt/detalhe-despesas.viewconfig.json';
import approvalView from '../viewconfigs/pt/detalhefluxosDeTrabalhoViewConfig.json';
import { ExpenseMarkingsDialog } from './markings-dialog';
import { ExpenseReportApprovalDetail } from './report-page';

registerLocaleData(portuguese, 'pt-PT');

const linesWith = (...flags: string[]) =>
  ok({ EXPENSES: flags.map((REJ_LINE, index) => ({ ID: index + 1, REJ_LINE })) });
const result = (result: string | number) => ok({ data: { result } });

async function openReport(lines: object) {
  const { server } = setUpViews(
    {
      [APPROVAL_VIEW]: approvalView,
      FenwafluxosDeTrabalhoMain_DetalheDespesasfluxosDeTrabalho: reportView,
    },
    [ExpensesService, Decisions],
  );
  server
    .on('json.get_', ok({}))
    .on('domain/YES_NO', ok({ values: [] }))
    .on('get_exp_header_json', ok({ EXPENSES: { ID: 300 } }))
    .on('get_exp_lines_json', lines)
    .on('set_wfm_actions', result('1'));
  const workflow = TestBed.inject(WorkflowService);
  const activity = { id: 5, id_ins_model: 6, itmKey: 901, user_key: '1002', actions: [] };
  workflow.setSelectedActivity({ ...activity, code_model: 'PAY_PRO_EXPENSES' });
  const leave = vi.spyOn(TestBed.inject(Router), 'navigateByUrl').mockResolvedValue(true);
  return {
    ...(await openScreen(ExpenseReportApprovalDetail)),
    server,
    leave,
    async choose() {
      workflow.rejectLinesSubject.next({ id: 1, label: 'Aprovar' });
      await settle();
    },
    writes: () =>
      server.requests.flatMap(({ url }) => /reject_lines_sub|set_wfm_actions/.exec(url)?.[0] ?? []),
  };
}

async function confirm(): Promise<void> {
  [...document.querySelectorAll<HTMLElement>('submission button')].at(-1)?.click();
  await settle();
  await settle();
}

describe('a decision on an expense report', () => {
  const [REJECT, ACT] = ['reject_lines_sub', 'set_wfm_actions'];

  it.each([
    ['no line is rejected', 'N', ok(), result('1'), [ACT], 'Submetido com sucesso', 1],
    ['the result is a number', 'N', ok(), result(1), [ACT], 'Submetido com sucesso', 1],
    ['the action is refused', 'N', ok(), result('0'), [ACT], 'Erro na submissão', 1],
    ['a line is rejected', 'Y', ok({ text: 'Ok' }), result('1'), [REJECT, ACT], 'Submetido', 1],
    ['all are', 'Y', ok({ text: 'HEADER_REJECTED' }), {}, [REJECT], 'O relatório foi rejeitado', 1],
    [
      'all are, in plain text',
      'Y',
      ok('HEADER_REJECTED'),
      {},
      [REJECT],
      'O relatório foi rejeitado',
      1,
    ],
    ['the rejection is refused', 'Y', refused('Não pode'), {}, [REJECT], 'Não pode', 0],
    [
      'the rejection gets an empty answer',
      'Y',
      null,
      {},
      [REJECT],
      'possível confirmar se ficou registado',
      0,
    ],
  ])('when %s', async (_, flag, rejection, reply, writes, message, leaves) => {
    const page = await openReport(linesWith('N', flag));
    page.server.on(REJECT, rejection).on(ACT, reply);
    await page.choose();
    await confirm();
    expect(page.writes()).toEqual(writes);
    expect(await shownMessage()).toContain(message);
    expect(page.leave).toHaveBeenCalledTimes(leaves);
    expect(page.server.requestsTo('get_wfui_info')).toHaveLength(leaves);
  });

  it('is sent although another write ends while the confirmation is open', async () => {
    const page = await openReport(linesWith('N'));
    await page.choose();
    TestBed.inject(HttpApiService).get('set_another', {}, { write: true }).subscribe();
    await settle();
    await confirm();
    expect(page.writes()).toEqual([ACT]);
  });

  it.each([refused(), httpError(0)])('is not sent without its lines', async (lines) => {
    const page = await openReport(lines);
    await page.choose();
    await confirm();
    expect([page.writes(), await shownMessage()]).toEqual([[], 'Erro na submissão']);
  });

  it('goes on after the user has left the page, without navigating', async () => {
    const page = await openReport(linesWith('N', 'Y'));
    const rejection = lateReply<object>();
    page.server.on(REJECT, rejection.reply);
    await page.choose();
    await confirm();
    page.fixture.destroy();
    rejection.answer(ok({ text: 'Ok' }));
    await settle();
    expect(page.writes()).toEqual([REJECT, ACT]);
    expect(page.leave).not.toHaveBeenCalled();
  });

  it.each([
    [REJECT, [REJECT]],
    [ACT, [REJECT, ACT]],
  ])('stops without a message if another user has signed in during %s', async (call, writes) => {
    const page = await openReport(linesWith('Y'));
    TestBed.inject(UserSession).passTo(1);
    const late = lateReply<object>();
    page.server.on(REJECT, ok()).on(call, late.reply);
    await page.choose();
    await confirm();
    TestBed.inject(UserSession).passTo(2);
    late.answer(result('1'));
    expect(await shownMessage()).toBe('');
    expect(page.writes()).toEqual(writes);
  });

  it('takes a line that was marked on the page, and saves its document', async () => {
    const page = await openReport(ok({ EXPENSES: { ID: 4, LINE_DOC_LINK: 'd/4', TYPE: 'Táxi' } }));
    const [line] = page.screen.contentNormal() ?? [];
    page.server.on('http://hr/d/4', new Blob(['%PDF'], { type: 'application/pdf' }));
    const saved = vi.spyOn(TestBed.inject(FileMobileService), 'createFile').mockResolvedValue(true);
    page.screen.download(line);
    await waitFor(() => expect(saved.mock.calls[0][0].name).toBe('Táxi.pdf'));
    expect(
      ['', '0', '12'].map((LINE_DOC_LENGTH) =>
        page.screen.showDownload({ ...line, LINE_DOC_LENGTH }),
      ),
    ).toEqual([false, false, true]);

    page.screen.changeSelected(line);
    await page.choose();
    await confirm();
    expect(page.server.requestsTo('parr_exp_lines_id=4')).toHaveLength(1);
  });
});

describe('the markings of an expense', () => {
  it('shows the first eleven entries, the days of each in order', async () => {
    const { server } = setUpViews({
      FenwafluxosDeTrabalhoMain_DetalheDespesasMarcacoesfluxosDeTrabalho: markingsView,
    });
    const day = (Hour: string) => ({ Marks: { Hour, Type: 'E' } });
    const first = { '2026/03/02': day('09:02'), '2026/03/01': day('09:01') };
    const rest = Array.from({ length: 11 }, () => ({ '2026/03/03': day('09:03') }));
    const asked = 'get_marks_sch?pv_cad_nre=1002&pv_dt_ini=20260301&pv_dt_fim=20260320';
    server.on(asked, ok({ MarksList: [first, ...rest] }));
    const card = { CAD_NRE: 1002, D_START: '2026/03/01', D_END: '2026-03-20' };
    TestBed.inject(MatDialog).open(ExpenseMarkingsDialog, { data: { card } });
    await settle();
    await settle();
    const hours = document.querySelector('marking-days')?.textContent.match(/09:0\d/g);
    expect(hours).toEqual(['09:01', '09:02', ...Array<string>(10).fill('09:03')]);
  });
});

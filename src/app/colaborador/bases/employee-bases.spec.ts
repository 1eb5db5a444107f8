import { Component, ErrorHandler } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import { Router } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { ConfigService } from '@core/config/config-service';
import { Writes } from '@core/http/writes';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { KelFabService } from '@framework/frame/fab/fab-service';
import { KelTabManagerService } from '@framework/frame/tabs/tab-manager-service';
import { ok, settle, shownMessage, type FakeServer } from '@testing/test-client';
import { lateReply, openScreen, setUpScreen } from '@testing/test-views';
import { EmployeeReadTabBase } from './employee-read-tab-base';
import { EmployeeRecordListTabBase } from './employee-record-list-tab-base';
import { EmployeeRecordTabBase } from './employee-record-tab-base';
import { EmployeeViewBase } from '@framework/screens/bases/employee-view-base';
import { RecordList } from './record-list';
import { ReadFailure } from '@core/http/read-failure';
import { LoadState } from '@framework/screens/load-state';

const VIEW = { view: { N1: { label: 'Moradas' }, fab: { visible: true } } };
const service = { getPrt: vi.fn(), get: vi.fn() };
const SCREEN = { viewName: 'screen' };

@Component({ selector: 'record-tab', template: '' })
class RecordTab extends EmployeeRecordTabBase {
  override service = service;
}

@Component({ template: '' })
class Blank {}

@Component({ template: '' })
class ListTab extends EmployeeRecordListTabBase {
  override service = service;
  override showFab = true;
  override addDialog = Blank;
  override keyFieldPrt = 'of';
  override keyFieldNormal = 'id';
  override changedFieldPrt = 'nr';
  override changedFieldNormal = 'nr';
}

@Component({ template: '' })
class PlainList extends EmployeeRecordListTabBase {
  override service = service;
  override addDialog = Blank;
}

@Component({
  imports: [RecordTab],
  template: `@if (loaded()) {
    <record-tab viewName="screen" />
  }`,
})
class Container extends EmployeeViewBase {
  override configFab = vi.fn();
}

@Component({ template: '' })
class Unnamed extends EmployeeViewBase {}

@Component({ template: '' })
class Named extends EmployeeViewBase {
  constructor() {
    super();
    this.colabService.setWfProc('PAY_FERIAS');
  }
}

let server: FakeServer;
const select = (employee: string | number) =>
  TestBed.inject(KelColaboradorService).setColaborador(employee);

beforeEach(() => {
  ({ server } = setUpScreen(VIEW));
  service.getPrt.mockReset().mockResolvedValue({ cadNre: '' });
  service.get.mockReset().mockResolvedValue({ cadNre: '1007', rua: 'Velha' });
});

describe('EmployeeViewBase', () => {
  it('creates its tabs again for another employee, not for the same number in another format', async () => {
    select('01007');
    await openScreen(Container, SCREEN);
    for (const employee of [1007, '1008']) {
      select(employee);
      await settle();
      await settle();
    }
    expect(service.get.mock.calls).toEqual([['01007'], ['1008']]);
  });

  it.each([
    ['1007', 0],
    ['1008', 1],
  ])('showing %s, starts %i more times for another process', async (employee, starts) => {
    select(employee);
    const start = vi.spyOn((await openScreen(Container, SCREEN)).screen, 'start');
    TestBed.inject(KelColaboradorService).setWfProc('PAY_FERIAS');
    expect(start).toHaveBeenCalledTimes(starts);
  });

  it.each([
    [Unnamed, '', '1007'],
    [Named, 'PAY_FERIAS', '1008'],
  ])(
    '%o, after a screen of another process, has the process "%s"',
    async (type, process, shown) => {
      const colleagues = TestBed.inject(KelColaboradorService);
      colleagues.setWfProc('PAY_FERIAS');
      select('1008');
      const { screen } = await openScreen<EmployeeViewBase>(type, SCREEN);
      expect([colleagues.getWfProc(), screen.colaboradorSelected()]).toEqual([process, shown]);
      expect(server.requestsTo('screen.json')).toHaveLength(1);
    },
  );

  it('lets an overtaken start write nothing', async () => {
    const { reply, answer } = lateReply<object>();
    server.on('screen.json', reply);
    const { screen } = await openScreen(Container, SCREEN);
    server.on('screen.json', VIEW);
    select('1008');
    await settle();
    answer({ view: {} });
    await settle();
    expect(screen.configFab).toHaveBeenCalledOnce();
    expect(screen.getLabel('N1')).toBe('Moradas');
  });
});

@Component({
  imports: [LoadState],
  template: `@if (loaded()) {
      {{ content() }}
    } @else {
      <load-state panel [page]="this" />
    }`,
})
class Panel extends EmployeeViewBase {
  override setConfigurations(): void {
    void this.showWhenRead(service.get(), (record) => this.content.set(record));
  }
}

describe('a screen that fails', () => {
  it.each([
    [0, 'contactar o servidor'],
    [503, 'contactar o servidor'],
    [500, 'inconsistência'],
  ])('after HTTP %i speaks of "%s"', async (httpStatus, text) => {
    service.get.mockRejectedValue(new ReadFailure('no', { status: -2, message: [], httpStatus }));
    expect((await openScreen(RecordTab, SCREEN)).screen.errorText()).toContain(text);
  });

  it.each([
    [Panel, new ReadFailure('no'), 'Não leu.', 0],
    [Panel, new TypeError('slip'), 'Ocorreu um erro', 1],
    [RecordTab, new TypeError('slip'), 'Ocorreu um erro', 1],
  ])('%o with %o says "%s" and reports %i', async (type, failure, text, reports) => {
    const reported = vi.spyOn(TestBed.inject(ErrorHandler), 'handleError').mockReturnValue();
    server.on('screen.json', { view: { ...VIEW.view, error: { label: 'Não leu.' } } });
    service.get.mockRejectedValue(failure);
    const { screen } = await openScreen<Panel | RecordTab>(type, SCREEN);
    expect([screen.loaded(), screen.error()]).toEqual([false, true]);
    expect(screen.errorText()).toContain(text);
    expect(reported).toHaveBeenCalledTimes(reports);
  });

  it('shows the failure until the next employee is read', async () => {
    service.get.mockRejectedValueOnce(new ReadFailure('no')).mockResolvedValue('Rui');
    const { fixture } = await openScreen(Panel, SCREEN);
    expect(fixture.nativeElement.querySelector('[role=alert]')).not.toBeNull();
    select('1008');
    await settle();
    await settle();
    expect(fixture.nativeElement.textContent.trim()).toBe('Rui');
  });
});

describe('EmployeeRecordTabBase', () => {
  it.each([
    [{ cadNre: '' }, 'Velha', undefined],
    [{ cadNre: '1007', rua: 'Nova' }, 'Nova', 'Velha'],
  ])('with the pending record %o shows %s', async (pending, shown, old) => {
    service.getPrt.mockResolvedValue(pending);
    const { screen } = await openScreen(RecordTab, SCREEN);
    expect(screen.contentEdit()).toMatchObject({ rua: shown });
    expect(screen.oldContent()).toEqual(old && { cadNre: '1007', rua: old });
    expect([screen.loaded(), screen.temAlteracoes()]).toEqual([true, !!old]);
    expect([screen.getParam, screen.paramValues]).toEqual(['1007', ['']]);
  });

  it('adds the employee number to the empty record of a new employee', async () => {
    service.get.mockResolvedValue({ cadNre: '' });
    select('1008');
    const { screen } = await openScreen(RecordTab, SCREEN);
    expect(screen.contentEdit()).toEqual({ cadNre: '1008' });
  });

  it('reads only once more after a save, even if `onSubmit` is called twice', async () => {
    const { screen } = await openScreen(RecordTab, SCREEN);
    screen.viewModeChange('I');
    screen.onSubmit(undefined);
    expect(screen.viewMode()).toBe('I');
    screen.onSubmit({});
    screen.onSubmit({});
    await settle();
    expect([screen.viewMode(), service.get.mock.calls.length]).toEqual(['V', 2]);
  });

  it('shows a change that is approved during the read as the current record', async () => {
    service.getPrt.mockResolvedValue({ cadNre: '1007', rua: 'Nova' });
    const { screen } = await openScreen(RecordTab, SCREEN);
    const { reply, answer } = lateReply();
    service.getPrt.mockReturnValue(reply);
    screen.onSubmit({});
    await settle();
    service.get.mockResolvedValue({ cadNre: '1007', rua: 'Nova' });
    answer({ cadNre: '' });
    await settle();
    expect([screen.contentEdit(), screen.temAlteracoes()]).toMatchObject([{ rua: 'Nova' }, false]);
  });

  const INCONSISTENT = 'Existe uma inconsistência nos dados do colaborador  1008 na secção Moradas';

  it.each([
    [' ', '', INCONSISTENT, ''],
    [' Não leu. ', 'screen', 'Não leu.', 'Não leu.'],
  ])('words a failed read with the label "%s"', async (label, activeView, text, inBar) => {
    server.on('screen.json', { view: { ...VIEW.view, error: { label } } });
    service.get.mockRejectedValue(new ReadFailure('no'));
    select('1008');
    TestBed.inject(KelTabManagerService).setActiveView(activeView);
    const { screen } = await openScreen(RecordTab, SCREEN);
    expect([screen.loaded(), screen.loading(), screen.semErros()]).toEqual([false, false, false]);
    expect([screen.errorText(), await shownMessage()]).toEqual([text, inBar]);
  });
});

@Component({ template: '' })
class Page extends EmployeeRecordTabBase {
  override service = service;
  override tabName = 'screen';
}

@Component({ template: '' })
class ReadPage extends EmployeeReadTabBase<string> {
  constructor() {
    super();
    this.viewName.set('screen');
  }

  protected override read(employee: string): Promise<string> {
    return service.get(employee);
  }
}

describe('a tab as a page', () => {
  it('reads again for the picked colleague, if it is read-only', async () => {
    service.get.mockImplementation(async (employee: string) => `of ${employee}`);
    TestBed.inject(Router).resetConfig([{ path: 'page', loadComponent: () => ReadPage }]);
    const screen = await (await RouterTestingHarness.create()).navigateByUrl('page', ReadPage);
    await settle();
    select('1009');
    await settle();
    await settle();
    expect(screen.content()).toBe('of 1009');
  });

  it('offers the picker, and reads again for whoever is picked', async () => {
    const colleagues = TestBed.inject(KelColaboradorService);
    colleagues.setWfProc('PAY_FERIAS');
    select('1008');
    TestBed.inject(Router).resetConfig([{ path: 'page', loadComponent: () => Page }]);
    const screen = await (await RouterTestingHarness.create()).navigateByUrl('page', Page);
    await settle();
    expect([colleagues.getWfProc(), colleagues.isColabAutocompleteVisble()]).toEqual(['', true]);
    service.get.mockResolvedValue({ cadNre: '1009', rua: 'Outra' });
    select('1009');
    expect([screen.loaded(), screen.contentEdit()]).toEqual([false, undefined]);
    await settle();
    await settle();
    expect(screen.contentEdit()).toMatchObject({ rua: 'Outra' });
    expect(service.get.mock.calls).toEqual([['1007'], ['1009']]);
  });

  it('reads only the colleague who was picked last during a save', async () => {
    TestBed.inject(Router).resetConfig([{ path: 'page', loadComponent: () => Page }]);
    await (await RouterTestingHarness.create()).navigateByUrl('page', Page);
    await settle();
    const endSave = TestBed.inject(Writes).begin();
    for (const employee of ['1008', '1009']) {
      select(employee);
      await settle();
    }
    endSave(ok());
    await settle();
    await settle();
    expect(service.get.mock.calls).toEqual([['1007'], ['1009']]);
  });
});

describe('EmployeeRecordListTabBase', () => {
  const [one, two] = [
    { id: 1, nr: 'a' },
    { id: 2, nr: 'b' },
  ];

  function serve(pending: object[]): void {
    service.getPrt.mockImplementation(async () => new RecordList(structuredClone(pending)));
    service.get.mockImplementation(async () => new RecordList([one, two]));
  }

  it.each([
    ['nothing', [], [one, two]],
    ['a change', [{ of: '2', nr: 'b' }], [{ of: '2', nr: 'b', old: two }, one]],
    ['another number', [{ of: 2, nr: 'c' }], [{ of: 2, nr: 'c', old: two }, one, two]],
    ['an addition', [{ of: '' }], [{ of: '', old: {} }, one, two]],
    ['a removal', [{ of: 1, nr: 'a', removido: 'S' }], [two]],
  ])('lists %s pending', async (_name, pending, shown) => {
    serve(pending);
    const { screen } = await openScreen(ListTab, SCREEN);
    expect(screen.contentEdit()?.listaVisivel).toEqual(shown);
  });

  it.each([
    [undefined, 1],
    [{}, 2],
  ])('after an add dialog closed with %o has read %i times', async (result, reads) => {
    serve([]);
    await openScreen(ListTab, SCREEN);
    TestBed.inject(KelFabService).click();
    TestBed.inject(MatDialog).openDialogs[0].close(result);
    await settle();
    expect(service.get).toHaveBeenCalledTimes(reads);
  });

  it('takes the floating button only with `showFab`', async () => {
    serve([]);
    TestBed.inject(ConfigService).setConfigValue('mobile', false);
    await openScreen(PlainList, SCREEN);
    expect(TestBed.inject(KelFabService).isFabVisible()).toBe(false);
  });

  it('leaves the floating button alone after the tab is closed', async () => {
    serve([]);
    const { reply, answer } = lateReply();
    service.get.mockReturnValue(reply);
    (await openScreen(ListTab, SCREEN)).fixture.destroy();
    answer(new RecordList());
    await settle();
    expect(TestBed.inject(KelFabService).isFabVisible()).toBe(false);
  });
});

import { Component, inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { LoadState } from '@framework/screens/load-state';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import { provideViews } from '@framework/view-config/view-registry';
import { httpError, ok, settle, setUpClient } from '@testing/test-client';
import { lateReply, openScreen } from '@testing/test-views';
import { KelNgUiDatatableComponent } from '../datatable';
import { DatatableService } from '../datatable-service';
import { EmployeeDatatableListBase } from './employee-datatable-list-base';

@Component({
  imports: [KelNgUiDatatableComponent, LoadState],
  providers: [DatatableService],
  template: `
    @if (loadedConfigs()) {
      <kel-ng-ui-datatable
        [columnsConfig]="columnsConfig"
        [footerConfig]="footerConfig"
        (stateChange)="onStateChange($event)"
      />
    }
    @if (!loadedData()) {
      <load-state [page]="this" />
    }
  `,
})
class List extends EmployeeDatatableListBase {
  readonly colleagues = inject(KelColaboradorService);
  gridName = 'G';
  rowsService = 'rows';
  override notColumns = ['fab'];
}

const shown = (label: string) => ({ label, visible: true });
const VIEW = { view: { A: shown('Nome'), B: { label: 'Oculta' }, fab: shown(''), yes: shown('') } };
const texts = (selector: string) =>
  [...document.querySelectorAll(selector)].map((one) => one.textContent.trim());

function setUp() {
  const views = ['App', 'AppDatatable', 'list'].map((id) => ({
    viewName: id,
    path: `./pt/${id}.json`,
  }));
  const { server } = setUpClient({}, [provideRouter([]), provideViews(views)]);
  TestBed.inject(KelNgViewConfigService).setAppName('App');
  server.on('App.json', { view: { noData: { ...shown('Nada'), common: true } } });
  server.on('AppDatatable.json', { view: { pagingLabel: shown('##TOTAL## linhas') } });
  return server.on('rows', ok({ A: 'a' }));
}

it("shows the view's own columns once, for the colleague picked while it loaded", async () => {
  const view = lateReply();
  const server = setUp().on('list.json', () => view.reply);
  const { screen } = await openScreen(List, { viewName: 'list' });
  screen.colleagues.setColaborador('456');
  view.answer(VIEW);
  await settle();
  await settle();
  screen.colleagues.setColaborador('456');
  await settle();

  expect([texts('th .name'), texts('.count')]).toEqual([['Nome'], ['1 linhas']]);
  expect(server.requestsTo('rows').map(({ url }) => url)).toEqual([
    expect.stringContaining('pv_cad_nre=456'),
  ]);
});

it.each(['list', 'unregistered'])('shows an error without the view "%s"', async (viewName) => {
  setUp().on('list.json', httpError(404));
  await openScreen(List, { viewName });
  expect(texts('[role=alert] p')[0]).toContain('Não foi possível carregar esta lista.');
});

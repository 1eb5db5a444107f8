import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { settle } from '@testing/test-client';
import { openScreen, setUpScreen } from '@testing/test-views';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { DashboardBase } from './dashboard-base';
import { EmployeeTabsViewBase } from './employee-tabs-view-base';
import { KelTabManagerService } from '@framework/frame/tabs/tab-manager-service';

const VIEW = {
  view: {
    tab1: { label: 'Um', visible: true },
    tab2: { label: 'Dois' },
    tab3: { label: 'Três', visible: true },
  },
};

@Component({ template: '' })
class Tabs extends EmployeeTabsViewBase {
  override setDefinicoes(): void {
    super.setDefinicoes();
    this.setChilds();
  }

  override childs = ['a', 'b', 'c'];
}

@Component({ template: '' })
class Dashboard extends DashboardBase {
  override dashBoards = [{ listConfig: 'férias' }];
}

describe('EmployeeTabsViewBase', () => {
  it.each([
    ['c', VIEW, { tabName: 'c', index: 1, label: 'Três' }],
    ['b', VIEW, { tabName: 'a', index: 0, label: 'Um' }],
    ['c', { view: {} }, { tabName: undefined, index: 0, label: '' }],
  ])('with %s active, chooses among the visible tabs', async (active, view, chosen) => {
    setUpScreen(view);
    const manager = TestBed.inject(KelTabManagerService);
    const changed = vi.fn();
    manager.getTabChange().subscribe(changed);
    manager.setActiveView(active);
    expect(manager.getActiveView()).toBe('');
    await settle();

    await openScreen(Tabs, { viewName: 'screen' });
    expect(changed.mock.calls).toMatchObject([[chosen]]);
    expect(manager.getActiveView()).toBe(chosen.tabName);
  });

  it('loads again only for another real employee', async () => {
    const { server } = setUpScreen(VIEW);
    const { screen } = await openScreen(Tabs, { viewName: 'screen' });
    for (const employee of ['1008', '1008', '', '-1', 'E1002']) {
      TestBed.inject(KelColaboradorService).setColaborador(employee);
    }
    await settle();
    expect(server.requestsTo('screen.json')).toHaveLength(3);
    expect([screen.paramValues, screen.loaded()]).toEqual([['E1002'], true]);
  });
});

describe('DashboardBase', () => {
  it('gives its cards its own visible texts, for the user or whoever is selected', async () => {
    setUpScreen(VIEW);
    const { screen } = await openScreen(Dashboard, { viewName: 'screen' });
    expect(screen.interfaceConfig()).toEqual({ dashboardName: 'screen', tab1: 'Um', tab3: 'Três' });
    expect([screen.cardList(), screen.loaded()]).toEqual([['férias'], true]);
    expect(screen.paramValues).toEqual(['1007']);

    TestBed.inject(KelColaboradorService).setColaborador('1008');
    expect([screen.paramValues, screen.loaded()]).toEqual([['1008'], false]);
  });

  it('starts once when a change of process takes it back to the user', async () => {
    setUpScreen(VIEW);
    const colleagues = TestBed.inject(KelColaboradorService);
    colleagues.setColaborador('1008');
    const { screen } = await openScreen(Dashboard, { viewName: 'screen' });
    const start = vi.spyOn(screen, 'init');
    colleagues.setWfProc('FERIAS');
    expect([start.mock.calls.length, screen.colaboradorSelected()]).toEqual([1, '1007']);
  });
});

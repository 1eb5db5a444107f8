import { Component, inject } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { HttpApiService } from '@core/http/http-api-service';
import { readValue } from '@core/http/read-reply';
import { KelNgUiTabs } from '@framework/fields/tabs/tabs';
import { KelColaboradorService } from '@framework/frame/colleague/colleague-service';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { ok, refused, settle, shownMessage } from '@testing/test-client';
import { lateReply, openScreen, setUpScreen } from '@testing/test-views';
import { EmployeeReadTabBase } from './employee-read-tab-base';
import { EmployeeTab } from './employee-tab';
import { EmployeeTabsBase } from './employee-tabs-base';

@Component({ selector: 'salary-tab', template: '{{ content() }}' })
class SalaryTab extends EmployeeReadTabBase<unknown> {
  readonly #http = inject(HttpApiService);

  protected read(employee: string) {
    return readValue(this.#http.get(`salary/${employee}`), 'amount');
  }
}

@Component({
  imports: [EmployeeTab, KelNgUiTabs, SalaryTab],
  template: `
    <ng-template tab="salary" key="tab1"><salary-tab viewName="general" /></ng-template>
    <ng-template tab="notes" key="tab2">No notes</ng-template>
    @if (loaded()) {
      <kel-ng-ui-tabs [tabs]="tabs()" [(selectedIndex)]="selectedIndex" />
    }
  `,
})
class Tabs extends EmployeeTabsBase {}

/** Opens the screen while its own view is still loading. */
async function open(salary: object) {
  const { server } = setUpScreen({});
  const view = lateReply<object>();
  server.on('screen.json', view.reply).on('salary/', salary);
  const { fixture, screen } = await openScreen(Tabs, { viewName: 'screen' });
  const text = async () => {
    await settle();
    await settle();
    return fixture.nativeElement.textContent;
  };
  const answer = (visible: boolean) =>
    view.answer({ view: { tab1: { visible }, tab2: { visible: true } } });
  const reads = () => server.requestsTo('salary/').map(({ url }) => url.split('/').at(-1));
  return { screen, text, answer, reads };
}

describe('a screen of tabs', () => {
  it("reads its first tab beside its own view: once for each employee, and anew at the tab's next visit", async () => {
    const { screen, text, answer, reads } = await open(ok({ amount: 900 }));
    expect(reads()).toEqual(['1007']);
    answer(true);
    expect([await text(), reads()]).toEqual([expect.stringContaining('900'), ['1007']]);

    TestBed.inject(KelColaboradorService).setColaborador('1008');
    expect([await text(), reads()]).toEqual([expect.stringContaining('900'), ['1007', '1008']]);

    screen.selectedIndex.set(1);
    expect(await text()).toContain('No notes');
    screen.selectedIndex.set(0);
    expect([await text(), reads().length]).toEqual([expect.stringContaining('900'), 3]);
  });

  it.each([
    [true, 'Sem acesso', 1],
    [false, '', 0],
  ])('with a refused first tab whose visibility is %s says "%s"', async (visible, told, crumbs) => {
    const { text, answer } = await open(refused('Sem acesso'));
    const trail = () => TestBed.inject(ToolbarService).getHeaderLocation();
    expect([await shownMessage(), trail()]).toEqual(['', []]);
    answer(visible);
    expect((await text()).includes('No notes')).toBe(!visible);
    expect([await shownMessage(), trail().length]).toEqual([told, crumbs]);
  });
});

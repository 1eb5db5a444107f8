import { TestbedHarnessEnvironment } from '@angular/cdk/testing/testbed';
import { Component, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { MatPaginatorHarness } from '@angular/material/paginator/testing';
import { MatSelectHarness } from '@angular/material/select/testing';
import { httpError, settle, setUpClient } from '@testing/test-client';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import { provideViews } from '@framework/view-config/view-registry';
import { KelNgUiPaginator } from './paginator';

const upTo = (length: number) => Array.from({ length }, (_, index) => index + 1);

@Component({
  imports: [KelNgUiPaginator],
  template: `
    <kel-ng-ui-paginator
      [listOfValues]="list()"
      [size]="size()"
      (visibleListOfValues)="page = $event"
    >
      <output>{{ page.join() }}</output>
    </kel-ng-ui-paginator>
  `,
})
class Host {
  readonly list = signal(upTo(7));
  readonly size = signal<number | undefined>(3);
  page: number[] = [];
}

const TEXTS = { view: { ofLabel: { label: 'de' } } };

async function open(texts: object = TEXTS) {
  const views = provideViews([
    { viewName: 'Tarvelo', path: './pt/geral.json' },
    { viewName: 'UiPaginator', path: './pt/paginator.json' },
  ]);
  const { server, config } = setUpClient({}, [views]);
  server.on('pt/paginator', texts);
  server.on('en/paginator', { view: { ofLabel: { label: 'of' } } });
  server.on('geral', {});
  TestBed.inject(KelNgViewConfigService).setAppName('Tarvelo');
  const fixture = TestBed.createComponent(Host);
  const loader = TestbedHarnessEnvironment.loader(fixture);
  const paginator = await loader.getHarness(MatPaginatorHarness);
  const shown = async () => {
    await settle();
    await fixture.whenStable();
    return [
      fixture.nativeElement.querySelector('output').textContent,
      await paginator.getRangeLabel(),
    ];
  };
  return { server, config, host: fixture.componentInstance, loader, paginator, shown };
}

describe('KelNgUiPaginator', () => {
  it('pages, and starts a new list over with the size that the user picked', async () => {
    const { host, loader, paginator, shown } = await open();
    expect(await shown()).toEqual(['1,2,3', '1 - 3 de 7']);
    const sizes = await loader.getHarness(MatSelectHarness);
    await sizes.open();
    const options = await sizes.getOptions();
    expect(await Promise.all(options.map((option) => option.getText()))).toEqual([
      '1',
      '3',
      '5',
      '10',
    ]);
    await options[2].click();
    await paginator.goToNextPage();
    expect(await shown()).toEqual(['6,7', '6 - 7 de 7']);
    host.size.set(2);
    host.list.set(upTo(6));
    expect(await shown()).toEqual(['1,2,3,4,5', '1 - 5 de 6']);
  });

  it("takes the host's next size while the user has only turned pages", async () => {
    const { host, paginator, shown } = await open();
    await paginator.goToNextPage();
    host.size.set(5);
    expect(await shown()).toEqual(['1,2,3,4,5', '1 - 5 de 7']);
  });

  it('shows everything without a size, in the language in use', async () => {
    const { config, host, shown } = await open();
    host.size.set(undefined);
    config.setConfigValue('locale', 'en');
    expect(await shown()).toEqual(['1,2,3,4,5,6,7', '1 - 7 of 7']);
    host.list.set([]);
    expect(await shown()).toEqual(['', '0 of 0']);
  });

  it('reads its texts again after they were lost', async () => {
    vi.spyOn(console, 'error').mockImplementation(() => {});
    const { server, shown } = await open(httpError(503));
    expect(await shown()).toEqual(['1,2,3', '1 - 3 / 7']);
    server.on('pt/paginator', TEXTS);
    document.dispatchEvent(new Event('visibilitychange'));
    expect(await shown()).toEqual(['1,2,3', '1 - 3 de 7']);
  });
});

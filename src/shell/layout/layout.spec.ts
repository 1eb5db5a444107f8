import { Location } from '@angular/common';
import { provideLocationMocks } from '@angular/common/testing';
import { Component, inject, signal } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import {
  NavigationEnd,
  provideRouter,
  Router,
  withComponentInputBinding,
  withRouterConfig,
  type Routes,
} from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { of, Subject } from 'rxjs';
import type { ConfigValues } from '@core/config/config-values';
import { GuidedTour } from '@core/tour/tour-step';
import { KelFabService } from '@framework/frame/fab/fab-service';
import type { AppInfo } from '@framework/frame/toolbar/app-info';
import type { MenuItem, MenuItemList } from '@framework/frame/toolbar/menu-item';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { screenOf } from '@testing/screen-of';
import { ok, settle, setUpClient } from '@testing/test-client';
import { waitFor } from '@testing/wait-for';
import { KelNgUiToolbar } from './layout';
import { KelMenu } from './menu/menu';
import type { Notif, NotifsService } from './notifications/notifs-service';

let screensBuilt = 0;

@Component({ selector: 'test-screen', template: '' })
class Screen {
  constructor() {
    screensBuilt++;
  }
}

/** Writes a breadcrumb of its own, once, as the pages do. */
@Component({ selector: 'test-page', template: '' })
class Page {
  constructor() {
    const shell = inject(ToolbarService);
    setTimeout(() => shell.setHeaderLocation({ name: 'Tab', route: '/main/Me/Page', order: 2 }));
  }
}

function entry(route: string, order: number, more: Partial<MenuItem> = {}): MenuItem {
  const name = route.split('/').at(-1) ?? '';
  return { name, label: name, route, order, type: '9', visible: true, ...more };
}

const MENU = [
  entry('Me', 1, {
    subMenus: [
      entry('Me/Hidden', 1, { visible: false }),
      entry('Me/Data', 2, { viewName: 'DataView' }),
      entry('Me/Pay', 3, { subMenus: [entry('Me/Pay/Slips', 1), entry('Me/Pay/Tax', 2)] }),
      entry('Me/Page', 4),
      entry('Me/Locked', 5),
    ],
  }),
  entry('Time', 2, {
    subMenus: [entry('Time/Year', 1, { subMenus: [entry('Time/Year/May', 1)] })],
  }),
  entry('News', 3),
  entry('Site', 4, { route: '', link: 'docs/guide' }),
];

interface Options {
  address?: string;
  menu?: MenuItemList;
  narrow?: boolean;
  inputs?: Record<string, unknown>;
  values?: ConfigValues;
  routes?: Routes;
  /** Runs before the layout is there. */
  before?: (shell: ToolbarService, router: Router) => unknown;
}

async function open({ address = '/main', menu = MENU, narrow = false, ...more }: Options = {}) {
  const children = [
    ...(more.routes ?? []),
    { path: 'Me/Locked', canActivate: [() => false], component: Screen },
    { path: 'Me/Page', component: Page },
    { matcher: (consumed) => (consumed.length ? { consumed } : null), component: Screen },
  ] satisfies Routes;
  const data = { ...INPUTS, ...more.inputs };
  const screen = screenOf(narrow ? 853 : 1280);
  const { server } = setUpClient({ mobile: false, ...more.values }, [
    provideRouter(
      [{ path: 'main', component: KelNgUiToolbar, data, children }],
      withComponentInputBinding(),
      withRouterConfig({ onSameUrlNavigation: 'reload' }),
    ),
    provideLocationMocks(),
    screen.provider,
  ]);
  server.on('menu.json', { menu }).on('assessoria', ok([]));
  const shell = TestBed.inject(ToolbarService);
  shell.setAppInfo({
    name: 'Tarvelo',
    mainRoute: 'main',
    menuConfigPath: './pt/menu.json',
    uiConfigLink: 'Setup/forms',
    autoMenuCards: true,
    autoBreadcrumbs: true,
  } as AppInfo);
  await more.before?.(shell, TestBed.inject(Router));
  const harness = await RouterTestingHarness.create();
  const layout = await harness.navigateByUrl(address, KelNgUiToolbar);
  await calm();
  return { layout, shell, server, screen, router: TestBed.inject(Router) };
}

/** The router sets every input, even to `undefined` if its data lacks it, so no default remains. */
const INPUTS = {
  structure: 'sidenav',
  toolbar: true,
  header: true,
  leftSideNav: true,
  rightSideNav: true,
  leftSideNavToggled: true,
  rightSideNavToggled: false,
  toolbarWidgets: [],
  headerWidgets: [],
  rightSideWidgets: [],
  toolbarNotifsWidget: true,
  rightSideNavNotifs: true,
  toolbarNotifsAlerts: true,
  toolbarChatbotWidth: 400,
};

const calm = () => settle().then(settle);
const all = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)];
const texts = (selector: string) =>
  all(selector).map((element) => element.textContent.replace(/\s+/g, ' ').trim());
const step = (name: string) => `[data-tour-step="${name}"]`;
const trail = () => texts('.breadcrumbs li > a').join(' / ');
const secondLevel = () => texts('kel-second-level a').join(' ');

async function click(selector: string) {
  all(selector)[0].click();
  await calm();
}

describe('the menu', () => {
  it.each([
    ['/main', '/main/Me/Data', 'Me / Data', 'Data Pay Page Locked'],
    ['/main/Me', '/main/Me/Data', 'Me / Data', 'Data Pay Page Locked'],
    ['/main/Me/Data/7', '/main/Me/Data/7', 'Me / Data', 'Data Pay Page Locked'],
    ['/main/Me/Pay', '/main/Me/Pay', 'Me / Pay', 'Data Pay Page Locked'],
    ['/main/Me/Pay/Tax', '/main/Me/Pay/Tax', 'Me / Pay / Tax', 'Slips Tax'],
    ['/main/Time', '/main/Time/Year', 'Time / Year', 'Year'],
    ['/main/News', '/main/News', 'News', ''],
    ['/main/News/7', '/main/News/7', '', ''],
    ['/main/config', '/main/config', '', ''],
  ])('opened at %s, shows %s', async (address, shown, crumbs, entries) => {
    const { layout, router } = await open({ address });
    expect([router.url, trail(), secondLevel()]).toEqual([shown, crumbs, entries]);
    expect(layout.loaded()).toBe(true);
  });

  it.each([[[]], [[entry('News', 1, { type: '1' })]]])(
    'lets the content show when it has nothing to open',
    async (menu) => {
      const { layout, router } = await open({ menu });
      expect([router.url, layout.loaded()]).toEqual(['/main', true]);
    },
  );

  it.each([
    [true, '/main/Slow'],
    [false, '/main/Me/Data'],
  ])('waits at its start for a navigation under way (allowed: %s)', async (allowed, address) => {
    const verdict = new Subject<boolean>();
    const routes = [{ path: 'Slow', canActivate: [() => verdict], component: Screen }];
    const { layout, router, server } = await open({ routes, menu: [] });
    server.on('menu.json', { menu: MENU });
    void router.navigateByUrl('/main/Slow');
    layout.menu()?.reload();
    await calm();
    verdict.next(allowed);
    await calm();
    expect([router.url, layout.menu()?.loaded()]).toEqual([address, true]);
  });

  it.each([
    ['/main/Me/Page/7', 'Me / Page', 'Data Pay Page Locked'],
    ['/main/News/7', 'News', ''],
  ])('selects the closest entry for %s', async (address, crumbs, entries) => {
    const { router } = await open({ address: '/main/Me/Data' });
    await router.navigateByUrl(address);
    await calm();
    expect([trail(), secondLevel()]).toEqual([crumbs, entries]);
  });

  it('replaces an address that only leads to a default entry, so that "back" skips it', async () => {
    await open();
    await click(step('News'));
    const { urlChanges } = TestBed.inject(Location) as Location & { urlChanges: string[] };
    expect(urlChanges).toEqual(['/main', 'replace: /main/Me/Data', '/main/News']);
  });

  it('leads down by cards and up by the back button and the breadcrumbs', async () => {
    const { router } = await open();
    const fab = TestBed.inject(KelFabService);
    await click(step('Pay'));
    expect(texts('kel-menu-cards a')).toEqual(['menu_open Slips', 'menu_open Tax']);
    fab.take({ yes: () => true }, { name: 'Sim', icon: 'add', visible: 'yes' });
    await calm();
    expect(all('#float-action-button')).toEqual([]);

    await click(step('Tax-card'));
    expect([router.url, secondLevel()]).toEqual(['/main/Me/Pay/Tax', 'Slips Tax']);
    expect(all('kel-menu-cards')).toEqual([]);
    await click(`${step('Pay-bck')} button`);
    expect([router.url, trail()]).toEqual(['/main/Me/Pay', 'Me / Pay']);
    await click('.breadcrumbs a');
    expect([router.url, trail()]).toEqual(['/main/Me/Data', 'Me / Data']);
  });

  it('goes back to the screen shown when a navigation is refused, and follows the next', async () => {
    const { router } = await open();
    await click(step('Locked'));
    expect(trail()).toBe('Me / Data');
    await router.navigateByUrl('/main/Me/Pay/Tax');
    await calm();
    expect(trail()).toBe('Me / Pay / Tax');
  });

  it("keeps a page's own breadcrumb for as long as the page shows", async () => {
    const { router } = await open();
    await click(step('Page'));
    await click(step('Page'));
    // The guard refuses this entry. Click on it again before it has done so.
    all(step('Locked'))[0].click();
    await click(step('Locked'));
    expect(trail()).toBe('Me / Page / Tab');
    await router.navigateByUrl('/main/config');
    await calm();
    expect(trail()).toBe('');
  });

  it.each([
    ['docs/guide', 'http://hr/docs/guide'],
    ['../other', '../other'],
    ['https://site.example', 'https://site.example'],
  ])('opens the link %s in a new window', async (link, address) => {
    const opened = vi.spyOn(window, 'open').mockReturnValue(null);
    const { router } = await open({ menu: [entry('News', 1), entry('Site', 2, { link })] });
    await click(step('Site'));
    expect(opened).toHaveBeenLastCalledWith(address, '_blank', 'noopener');
    expect(router.url).toBe('/main/News');
  });

  it.each([false, true])(
    'hides its second level under a custom route (narrow: %s)',
    async (narrow) => {
      const { shell } = await open({ narrow });
      shell.setCustomRoute('elsewhere');
      await calm();
      expect(secondLevel()).toBe('');
      shell.setCustomRoute(undefined);
      await calm();
      expect(secondLevel()).toBe('Data Pay Page Locked');
    },
  );

  it('can show the menu that is loaded already, and then selects nothing', async () => {
    const { server } = await open();
    const copy = TestBed.createComponent(KelMenu);
    copy.componentRef.setInput('usePreloaded', true);
    await calm();
    expect(copy.nativeElement.querySelectorAll('.rail button')).toHaveLength(MENU.length);
    expect(copy.componentInstance.selectedMenu()).toBeUndefined();
    expect(server.requestsTo('menu.json')).toHaveLength(1);
  });

  it('follows a guided tour', async () => {
    const { router } = await open({ address: '/main/News' });
    for (const [name, event, address] of [
      ['Me', 'next', '/main/Me/Data'],
      ['Pay', 'done', '/main/Me/Pay'],
      ['Tax-card', 'next', '/main/Me/Pay/Tax'],
      ['Pay-bck', 'next', '/main/Me/Pay'],
    ] as const) {
      TestBed.inject(GuidedTour).send(name, event);
      await calm();
      expect(router.url).toBe(address);
    }
  });

  it('nests drop-downs in its classic form', async () => {
    const { router } = await open({ inputs: { structure: 'classic' } });
    await click(step('Me'));
    await click(step('Pay'));
    await click(step('Tax'));
    expect([router.url, trail()]).toEqual(['/main/Me/Pay/Tax', 'Me / Pay / Tax']);
  });

  it('is a grid of the top level in its other form', async () => {
    const { router } = await open({ inputs: { structure: 'other' } });
    expect(texts('.other .odd')).toEqual(['Time', 'Site']);
    await click(step('News'));
    expect([router.url, ...texts('.other .active')]).toEqual(['/main/News', 'News']);
  });
});

describe('the layout', () => {
  it('has no second level to open for a top-level entry without sub-entries', async () => {
    const { shell } = await open();
    expect(shell.getLeftSideNavToggleVal()).toBe(true);
    await click(step('News'));
    await click('#toolbar-primary-nav-toggle');
    expect(shell.getLeftSideNavToggleVal()).toBe(false);
    await click(step('Me'));
    expect(shell.getLeftSideNavToggleVal()).toBe(true);
  });

  it('keeps the second level closed once the user has closed it, until they press an area', async () => {
    const { shell, router } = await open();
    await click('#toolbar-primary-nav-toggle');
    await router.navigateByUrl('/main/Time/Year/May');
    await calm();
    expect(shell.getLeftSideNavToggleVal()).toBe(false);
    await click(step('Me'));
    expect(shell.getLeftSideNavToggleVal()).toBe(true);
  });

  it('lays the menu over a narrow screen, and leaves it open for a guided tour', async () => {
    const { shell } = await open({ narrow: true });
    expect([shell.getSideNavModeVal(), shell.getLeftSideNav()?.opened]).toEqual(['hover', false]);
    expect(all('kel-menu kel-second-level.show')).toHaveLength(1);
    const tour = TestBed.inject(GuidedTour);
    tour.inProgress.set(true);
    tour.send('Data', 'show');
    await click('.mat-drawer-backdrop');
    expect(shell.getLeftSideNav()?.opened).toBe(true);
    tour.inProgress.set(false);
    await click('.mat-drawer-backdrop');
    expect(shell.getLeftSideNav()?.opened).toBe(false);
  });

  it('opens no menu over a narrow screen by itself, however soon a screen shows', async () => {
    const verdict = new Subject<boolean>();
    const { shell, router } = await open({
      narrow: true,
      routes: [{ path: 'Time/Year', canActivate: [() => verdict], component: Screen }],
      async before(shell, router) {
        await shell.prepareMenu();
        router.events.subscribe((event) => {
          const isFirst = event instanceof NavigationEnd && event.url === '/main/Me/Data';
          if (!isFirst) return;
          void router.navigateByUrl('/main/Time/Year');
          // The app may render as early as this.
          queueMicrotask(() => TestBed.tick());
        });
        shell.loadStateChange().subscribe(() => verdict.next(true));
      },
    });
    expect([router.url, shell.getLeftSideNavToggleVal()]).toEqual(['/main/Time/Year', false]);
  });

  it('closes the menu when the window becomes narrow, and opens it again when it widens', async () => {
    const { shell, screen } = await open();
    const menus = () => [
      shell.getSideNavModeVal(),
      shell.getLeftSideNavToggleVal(),
      all('mat-sidenav.mat-drawer-opened').length,
    ];
    expect(menus()).toEqual(['side', true, 2]);
    screen.resize(853);
    await calm();
    expect(menus()).toEqual(['hover', false, 0]);
    screen.resize(1280);
    await calm();
    expect(menus()).toEqual(['side', true, 2]);
  });

  it('builds screen and menu anew at the same address, also when two reloads overlap', async () => {
    const { layout, server, router } = await open({ address: '/main/Me/Pay/Tax' });
    const builtBefore = screensBuilt;
    server.on('menu.json', { menu: [{ ...MENU[0], label: 'Eu' }] });
    const first = layout.reload();
    await waitFor(() => router.url === '/main' || screensBuilt > builtBefore);
    await Promise.all([first, layout.reload()]);
    await calm();
    expect([router.url, trail(), layout.loaded()]).toEqual([
      '/main/Me/Pay/Tax',
      'Eu / Pay / Tax',
      true,
    ]);
    expect(screensBuilt).toBeGreaterThan(builtBefore);
  });

  it("offers a screen's actions on the floating button, until the screen is left", async () => {
    const { shell, router } = await open();
    const fab = TestBed.inject(KelFabService);
    const act = vi.fn();
    const items = ['a', 'b'].map((elem) => ({ label: elem, elem }));
    fab.take(
      { yes: () => true, act, isOff: (elem: string) => elem === 'b' },
      {
        name: 'Decidir',
        icon: 'add',
        visible: 'yes',
        menu: { items, choose: 'act', disabled: 'isOff' },
      },
    );
    await calm();
    expect(all('#float-action-menu[aria-label=Decidir]')).toHaveLength(1);
    expect(all('#float-action-button')).toEqual([]);

    shell.openFabMenu();
    await calm();
    await click('#float-action-menu-item-1');
    await click('#float-action-menu-item-0');
    expect(act.mock.calls).toEqual([['a']]);

    await router.navigateByUrl('/main/Me/Page');
    await calm();
    expect(all('#float-action-menu')).toEqual([]);
  });

  it('lets the floating button act once, and gives it the focus back at the same screen', async () => {
    await open();
    const isIdle = signal(true);
    const form = { isIdle, save: vi.fn(() => isIdle.set(false)) };
    TestBed.inject(KelFabService).take(form, {
      name: 'Gravar',
      icon: 'check',
      visible: 'isIdle',
      click: 'save',
    });
    await calm();
    const [button] = all('#float-action-button');
    button.focus();
    button.click();
    button.click();
    await calm();
    expect([all('#float-action-button').length, form.save.mock.calls.length]).toEqual([0, 1]);
    isIdle.set(true);
    await calm();
    expect(document.activeElement?.id).toBe('float-action-button');
  });

  it("publishes the content's scrolling", async () => {
    const { shell } = await open();
    const targets: unknown[] = [];
    shell.getContentScrollChange().subscribe(({ target }) => targets.push(target));
    const [content] = all('#side-nav-content');
    content.dispatchEvent(new Event('scroll'));
    expect(targets).toEqual([content]);
  });

  it.each([
    ['node', true, ['/main/Setup/forms?formGroup=DataView']],
    ['node', false, []],
    ['oracle', true, []],
  ] as const)('with %s and a configurator: %s, links to %j', async (services, served, links) => {
    const routes = served ? [{ path: 'Setup/forms', component: Screen }] : [];
    await open({ values: { services }, routes });
    expect(all('kel-config-access a').map((link) => link.getAttribute('href'))).toEqual(links);
  });

  it("starts a view's guided tour from its breadcrumb", async () => {
    const tours = ['Other', 'DataView'].map((viewName) => ({ viewName, titulo: viewName }));
    const guiasService = { getTours: async () => tours, startTour: vi.fn() };
    await open({ inputs: { guiasService } });
    await click('[aria-label=Guias]');
    expect(guiasService.startTour).toHaveBeenCalledWith(tours[1]);
  });

  it.each([
    [{ schema: 'DEV' }, ['DEV'], 'Me / Data'],
    [{ schema: 'PROD' }, [], 'Me / Data'],
    [{ schema: 'DEV', mobile: true }, [], ''],
  ])('with %j has the badge %j', async (values, badge, crumbs) => {
    await open({ values });
    expect([texts('.env-badge'), trail()]).toEqual([badge, crumbs]);
  });

  it('swaps the widgets at the right for the chatbot, which lies over the content', async () => {
    const { layout, shell } = await open({ inputs: { toolbarChatbot: true } });
    await click('#toolbar-secondary-nav-toggle');
    all(step('toolbar-chatbot-toggle'))[0].click();
    expect(shell.getRightSideNavToggleVal()).toBe(false);
    await waitFor(() => shell.getRightSideNavToggleVal());
    expect([layout.viewMode(), layout.rightSideForceWidth()]).toEqual(['hover', '400px']);
    await click(step('toolbar-chatbot-toggle'));
    expect([layout.viewMode(), layout.rightSideForceWidth()]).toEqual(['side', '']);

    await click(step('toolbar-chatbot-toggle'));
    layout.openRight();
    expect(shell.getRightSideNavToggleVal()).toBe(false);
    await waitFor(() => shell.getRightSideNavToggleVal());
    await calm();
    expect([layout.viewMode(), all('kel-ng-ui-chatbot')]).toEqual(['side', []]);
  });

  it("shows a host's notifications and, one by one, its alerts", async () => {
    const [a, b, c, d] = [...'abcd'].map((modulo) => ({ modulo, assunto: '', criadoData: '' }));
    const later = new Subject<Notif[]>();
    const notifsService = {
      getViewConfig: async () => ({ view: { allBtn: { label: 'Todas' } } }),
      getUserNotifs: () => of({ notifs: [a], alerts: [a, b] }),
      getUserNotifsObservable: () => later,
      openNotificationDialog: vi.fn(),
      destroyNotifs: vi.fn(),
    } satisfies NotifsService;
    const { layout } = await open({ inputs: { notifsService }, values: { uiNotifsUser: true } });
    await layout.reload();
    await calm();
    expect(notifsService.destroyNotifs).toHaveBeenCalledOnce();

    later.next([a, b, c, d]);
    await click(step('toolbar-notifs-toggle'));
    expect(texts('.mat-badge-content')).toEqual(['4']);
    expect(texts('[role=menuitem]')).toEqual(['a', 'b', 'c', 'Todas']);
    await click(step('side-notifs-list-item-2'));
    expect(notifsService.openNotificationDialog).toHaveBeenCalledWith(c);

    for (const left of [['1', 'b'], []]) {
      await click(step('alert-widget-close'));
      await waitFor(() => expect(texts('.banner .count, .banner b')).toEqual(left));
    }
  });
});

import { TestBed } from '@angular/core/testing';
import type { ConfigValues } from '@core/config/config-values';
import { httpError, ok, refused, setUpClient, shownMessage, TEST_ENV } from '@testing/test-client';
import { KelNgViewConfigService } from '@framework/view-config/view-config-service';
import type { AppInfo } from './app-info';
import type { MenuItem, MenuItemList } from './menu-item';
import { ToolbarService } from './toolbar-service';

const entry = (name: string, more: Partial<MenuItem> = {}) => ({ name, visible: true, ...more });

const FILE = [
  entry('time', { order: '10', route: 'Time' }),
  entry('me', {
    order: '9',
    route: 'Me',
    subMenus: [entry('data', { order: 1, label: 'Dados', route: 'Me/Data' })],
  }),
];

function setUp(menu: MenuItemList = FILE, values: ConfigValues = {}) {
  const client = setUpClient({ uiConfigs: true, ...values });
  client.server.on('menu.json', { menu }).on('tipo/M', ok());
  TestBed.inject(KelNgViewConfigService).setAppName('Tarvelo');
  const shell = TestBed.inject(ToolbarService);
  shell.setAppInfo({ menuConfigPath: './app/pt/menu.json' } as AppInfo);
  return { ...client, shell };
}

/** The visible entries, such as "me(data) time". */
function outline(list: MenuItemList): string {
  return list
    .filter(({ visible }) => visible)
    .map(({ name, subMenus }) => (subMenus ? `${name}(${outline(subMenus)})` : name))
    .join(' ');
}

describe('ToolbarService', () => {
  it('keeps one breadcrumb per order, sorted', () => {
    const { shell } = setUp();
    for (const [name, order] of [
      ['page', 2],
      ['area', 0],
      ['screen', 1],
      ['tab', '2'],
    ] as const) {
      shell.setHeaderLocation({ name, order });
    }
    expect(shell.getHeaderLocation().map(({ name }) => name)).toEqual(['area', 'screen', 'tab']);
  });

  it('tells a new mode while the former can still be read', () => {
    const { shell } = setUp();
    const seen: unknown[] = [];
    shell.setSideNavMode('side');
    shell.getSideNavMode().subscribe((mode) => seen.push(mode, shell.getSideNavModeVal()));
    shell.setSideNavMode('hover');
    expect([...seen, shell.getSideNavModeVal()]).toEqual(['hover', 'side', 'hover']);
  });

  it("lays the organisation's rows over the file of the language in use", async () => {
    const { shell, server } = setUp(FILE, { locale: 'EN' });
    server.on(
      'tipo/M',
      ok(
        entry('deep', { parentName: 'new' }),
        { name: 'data', parentName: 'me', label: 'My data' },
        entry('new', { parentName: 'me', order: '0' }),
        entry('unordered', { subMenus: '' as never }),
        entry('site', { order: '1' }),
        entry('below-a-row', { parentName: 'site' }),
        entry('orphan', { parentName: 'nobody' }),
      ),
    );

    expect(outline(await shell.getMenu())).toBe('site me(new(deep) data) time unordered');
    expect(shell.getMenuByRoute('Me/Data')).toMatchObject({
      label: 'My data',
      level: 1,
      parent: { name: 'me' },
      enabled: true,
      link: '',
    });
    expect(server.requests.map(({ url }) => url)).toEqual([
      expect.stringMatching(/\/app\/en\/menu\.json\?cache_burst=[\d-]+T\d\d$/),
      'http://hr/api/ui/acme/app/EN/vistas/vista/Tarvelo/tipo/M',
    ]);
  });

  it.each([
    [[undefined, undefined], 'a'],
    [[false, null, undefined], 'b'],
    [[undefined, true], 'b'],
  ])('finds the default among %j', (flags, expected) => {
    const list = flags.map((flag, order) => entry('abc'[order], { order, default: flag }));
    const defaults = setUp()
      .shell.orderMenu(list)
      .filter((item) => item.default);
    expect(outline(defaults)).toBe(expected);
  });

  const GUARDED = [
    entry('granted', { atomo: 'A', subMenus: [entry('text', { atomo: 'B' })] }),
    entry('absent', { atomo: 'C' }),
    entry('twin', { atomo: 'A' }),
    entry('numeric', { atomo: '12' }),
    entry('off', { atomo: 'D', visible: false }),
  ];

  it('hides what the user has no right to', async () => {
    const { shell, server } = setUp(GUARDED);
    server.on('funcionalidades', ok({ A: 1, B: '1' }));
    expect(outline(await shell.getMenu())).toBe('granted() twin numeric');
    expect(server.requestsTo('funcionalidades')[0].body).toEqual({
      funcionalidades: ['B', 'A', 'C'],
    });
  });

  it.each([{ uiConfigs: false }, { env: { ...TEST_ENV, production: false } }])(
    'asks for neither rows nor rights with %j',
    async (values) => {
      const { shell, server } = setUp(GUARDED, values);
      expect(outline(await shell.getMenu())).toBe('granted(text) absent twin numeric');
      expect(server.requests).toHaveLength(1);
    },
  );

  it('delivers the file alone when the rows are refused, or else the former ones', async () => {
    const { shell, server, config } = setUp();
    const menuAfter = async (reply: object) => {
      server.on('tipo/M', reply);
      return outline(await shell.getMenu());
    };
    expect(await menuAfter(refused())).toBe('me(data) time');
    expect(await menuAfter(ok(entry('site')))).toBe('me(data) time site');
    expect(await menuAfter(refused())).toBe('me(data) time site');
    config.setConfigValue('locale', 'en');
    expect(await menuAfter(refused())).toBe('me(data) time');
  });

  it('delivers the top-level rows, and says so, when the file cannot be read', async () => {
    const { shell, server } = setUp();
    server.on('menu.json', httpError(404));
    server.on('tipo/M', ok(entry('site'), entry('child', { parentName: 'me' })));
    expect(outline(await shell.getMenu())).toBe('site');
    expect(await shownMessage()).toContain('Não foi possível carregar o menu');
  });

  it('keeps the former entries while another language can’t be read', async () => {
    const { shell, server, config } = setUp();
    server.on('tipo/M', ok(entry('site')));
    const former = outline(await shell.getMenu());
    server.on('menu.json', httpError(500));
    server.on('tipo/M', { error: 'Bad gateway' });
    config.setConfigValue('locale', 'en');
    expect(outline(await shell.getMenu())).toBe(former);
  });

  it('does not let a slow load replace the menu of a later one', async () => {
    const { shell, server, config } = setUp();
    let answer!: (file: object) => void;
    server.on('/pt/menu.json', new Promise((resolve) => (answer = resolve)));
    const slow = shell.getMenu();
    config.setConfigValue('locale', 'en');
    await shell.getMenu();
    answer({ menu: [entry('former')] });
    await slow;
    expect(outline(shell.getCurrentMenu() ?? [])).toBe('me(data) time');
  });

  it.each([
    ['Me', 'me', 'me'],
    ['Me/Data/7', undefined, 'data'],
    ['Me/Other', undefined, 'me'],
    ['config', undefined, undefined],
  ])('looks up %s', async (route, exact, closest) => {
    const { shell } = setUp();
    expect(shell.getClosestMenu(route)).toBeUndefined();
    await shell.getMenu();
    expect(shell.getMenuByRoute(route)?.name).toBe(exact);
    expect(shell.getClosestMenu(route)?.name).toBe(closest);
  });
});

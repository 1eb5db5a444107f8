import { TestBed } from '@angular/core/testing';
import { HttpApiService } from '@core/http/http-api-service';
import { UserSession } from '@core/user-session';
import type { AppInfo } from '@framework/frame/toolbar/app-info';
import { ToolbarService } from '@framework/frame/toolbar/toolbar-service';
import { ok, settle, setUpClient } from '@testing/test-client';
import { waitFor } from '@testing/wait-for';
import { Subject } from 'rxjs';
import { fetchWhenIdle } from './fetch-when-idle';

const entry = (route: string, more = {}) => {
  return { name: route, route, type: '9', visible: true, ...more };
};

const menu = [
  entry('Me', { subMenus: [entry('Me/Data'), entry('Me/Pay')] }),
  entry('Time', { subMenus: [entry('Time/Week', { order: 2 }), entry('Time/Day', { order: 1 })] }),
  entry('News', { visible: false }),
  entry('Inbox'),
];

interface Circumstances {
  mobile?: boolean;
  connection?: object;
  gone?: string;
}

async function open({ mobile = false, connection = {}, gone }: Circumstances = {}) {
  vi.stubGlobal('navigator', { ...navigator, connection });
  const { server } = setUpClient({ mobile });
  let answer = (_: object) => {};
  server.on('menu.json', { menu }).on('save', () => new Promise((done) => (answer = done)));
  const shell = TestBed.inject(ToolbarService);
  shell.setAppInfo({ menuConfigPath: './pt/menu.json' } as AppInfo);
  await shell.getMenu();
  const fetched: string[] = [];
  const signIn = new Subject<string[]>();
  const fetchScreen = async (route: string) => {
    fetched.push(route);
    if (route === gone) throw new TypeError('Failed to fetch dynamically imported module');
  };
  TestBed.runInInjectionContext(() =>
    fetchWhenIdle([async () => fetched.push('sign-in')], fetchScreen, signIn),
  );
  const save = () => TestBed.inject(HttpApiService).get('save').subscribe();
  return { shell, signIn, save, answer: () => answer(ok()), fetched: () => fetched.join(' ') };
}

describe('the code of the menu', () => {
  afterEach(() => vi.unstubAllGlobals());

  it.each<[string, string, Circumstances?]>([
    [
      'comes by itself, small pieces and each area’s own screen first',
      'sign-in Me/Data Time/Day Inbox Me/Pay Time/Week',
    ],
    [
      'is let go where a file has gone, and nobody is told',
      'sign-in Me/Data Time/Day',
      { gone: 'Time/Day' },
    ],
    ['is on board a phone', '', { mobile: true }],
    ['is left to the user of a browser that saves data', '', { connection: { saveData: true } }],
    ['is left to the user of a slow line', '', { connection: { effectiveType: 'slow-2g' } }],
  ])('%s', async (_, expected, circumstances) => {
    const { shell, save, answer, fetched } = await open(circumstances);
    save();
    shell.setLoadState(true);
    await settle();
    expect(fetched()).toBe('');
    answer();
    await settle();
    await waitFor(() => expect(fetched()).toBe(expected));
  });

  it('is guessed while the user signs in, and then told by their own menu', async () => {
    const { shell, signIn, fetched } = await open();
    signIn.next(['Me/Data', 'Me/Data', 'Time/Day']);
    await waitFor(() => expect(fetched()).toBe('sign-in Me/Data Time/Day'));
    shell.setLoadState(true);
    await waitFor(() => expect(fetched()).toMatch(/Day sign-in Me.Data Time.Day Inbox Me.Pay/));
  });

  it('leaves the line to the first screen once the user has signed in', async () => {
    const { signIn, save, answer, fetched } = await open();
    save();
    signIn.next(['Me/Data']);
    await settle();
    TestBed.inject(UserSession).passTo(7);
    answer();
    await settle();
    await settle();
    expect(fetched()).toBe('');
  });
});

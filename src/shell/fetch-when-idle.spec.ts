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

describe('loading code ahead', () => {
  afterEach(() => vi.unstubAllGlobals());

  it.each<[string, string, Circumstances?]>([
    [
      'begins with the small pieces and one screen of each area',
      'sign-in Me/Data Time/Day Inbox Me/Pay Time/Week',
    ],
    [
      'stops without a message if a file is missing',
      'sign-in Me/Data Time/Day',
      { gone: 'Time/Day' },
    ],
    ['is not done in the phone app, which contains all code', '', { mobile: true }],
    ['is not done in a browser that saves data', '', { connection: { saveData: true } }],
    ['is not done over a slow connection', '', { connection: { effectiveType: 'slow-2g' } }],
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

  it("fetches likely screens while the user signs in, and then those of the user's own menu", async () => {
    const { shell, signIn, fetched } = await open();
    signIn.next(['Me/Data', 'Me/Data', 'Time/Day']);
    await waitFor(() => expect(fetched()).toBe('sign-in Me/Data Time/Day'));
    shell.setLoadState(true);
    await waitFor(() => expect(fetched()).toMatch(/Day sign-in Me.Data Time.Day Inbox Me.Pay/));
  });

  it('stops when the user has signed in, so that it does not slow down the first screen', async () => {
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

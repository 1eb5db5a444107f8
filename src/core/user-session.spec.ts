import { TestBed } from '@angular/core/testing';
import { ANA, RUI, setUpSignedIn } from '@testing/signed-in';
import { keptPerPerson, signalPerPerson, whenPersonChanges } from './user-session';

type Client = ReturnType<typeof setUpSignedIn>;

describe('data about a person', () => {
  it.each<[string, boolean, (client: Client) => unknown]>([
    ['a sign-out', true, ({ auth }) => auth.unsetAuthUser()],
    ['a change of identity', true, ({ auth }) => auth.setAuthUser(RUI)],
    ['another server', true, ({ config }) => config.setConfigValue('server', 'http://beta/')],
    ['a reply with the same user', false, ({ auth }) => auth.setAuthUser(ANA)],
    ['the same server again', false, ({ config }) => config.setConfigValue('server', 'http://hr/')],
  ])('after %s, is dropped: %s', (_, ended, change) => {
    const client = setUpSignedIn();
    const atEnd = vi.fn();
    const { cache, count } = TestBed.runInInjectionContext(() => {
      whenPersonChanges(atEnd);
      return { cache: keptPerPerson(() => new Set()), count: signalPerPerson(() => 0) };
    });
    cache().add('payslip');
    count.set(1);

    change(client);

    expect([cache().size, count(), atEnd.mock.calls.length]).toEqual(ended ? [0, 0, 1] : [1, 1, 0]);
  });
});

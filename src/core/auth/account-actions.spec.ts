import { TestBed } from '@angular/core/testing';
import { ANA, byId, click, RUI, setUpSignedIn } from '@testing/signed-in';
import { ok, settle } from '@testing/test-client';
import { GuidedTour } from '../tour/tour-step';
import type { UserRecord } from './auth-user';
import { KelNgAuthProfile } from './profile/profile';
import { KelNgAuthOpts } from './user-menu/user-menu';

const offered = () =>
  [...document.querySelectorAll('[id^=auth-opts-]:not(#auth-opts-user)')]
    .map(({ id }) => id.replace(/auth-opts-(user-)?/, ''))
    .join(' ');

async function showMenu(user: UserRecord, assisted: object[], mobile = false) {
  const client = setUpSignedIn({ ...ANA, ...user }, { mobile });
  client.server.on('assessoria/users', ok(assisted));
  TestBed.createComponent(KelNgAuthOpts);
  await settle();
  return client;
}

describe('the user menu', () => {
  it.each<[UserRecord, object[], string]>([
    [{ changePass: 1, hasAssessoriaAccess: true }, [], 'changepass logout'],
    [{ hasSuperAccess: true }, [RUI], 'super assessoriar logout'],
    [{ hasSuperAccess: true, superId: 7 }, [RUI], 'super unsuper logout'],
    [{ superId: 7 }, [], 'unsuper logout'],
    [{ assessorId: 7 }, [], 'assessoria-exit logout'],
    [{ assessorId: '101' as never }, [RUI], 'assessoriar logout'],
    [{ assessorId: 0 }, [RUI], 'logout'],
  ])('for %j and the list %j offers: %s', async (user, assisted, entries) => {
    await showMenu(user, assisted);
    await click('auth-opts-user');
    expect(offered()).toBe(entries);
  });

  it('shows nothing while nobody is signed in', async () => {
    await showMenu({ userId: -1 }, []);
    expect(byId('auth-opts-user')).toBeNull();
  });

  it('on the phone leads to the profile, and a tour follows it there but never signs out', async () => {
    const { server, router } = await showMenu(
      { hasSuperAccess: true, changePass: '1' },
      [RUI],
      true,
    );
    const tour = TestBed.inject(GuidedTour);
    tour.send('auth-opts-user', 'next');
    await settle();
    expect(offered()).toBe('profile logout');

    tour.send('auth-opts-user-logout', 'next');
    tour.send('auth-opts-user-profile', 'next');
    await settle();
    expect([router.url, server.requestsTo('logout')]).toEqual(['/fenwa/profile', []]);
  });
});

it('the profile page always offers the change of password', async () => {
  setUpSignedIn({ ...ANA, changePass: '0', hasAssessoriaAccess: true });
  TestBed.createComponent(KelNgAuthProfile);
  await settle();
  expect(offered()).toBe('changepass assessoriar logout');
});

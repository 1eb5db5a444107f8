import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { AuthService } from '@core/auth/auth-service';
import { holdSessionWhile } from '@core/auth/session-hold';
import { HttpApiService } from '@core/http/http-api-service';
import { ReadFailure } from '@core/http/read-failure';
import { settle } from '@testing/test-client';
import { openScreen, setUpViews } from '@testing/test-views';
import { operationOf } from './bases/call-service';
import { PageBase } from './bases/page-base';
import { ViewBase } from './bases/view-base';
import { LoadState } from './load-state';

const service = { get: vi.fn<() => Promise<unknown>>() };

@Component({
  imports: [LoadState],
  template: `@if (loaded()) {
      {{ content() }}
    } @else {
      <load-state [page]="this" />
    }`,
})
class Panel extends ViewBase {
  override setConfigurations(): void {
    void this.showWhenRead(service.get(), (record) => this.content.set(record));
  }
}

@Component({
  imports: [LoadState],
  template: `@if (loaded()) {
      {{ contentEdit() }}
    } @else {
      <load-state [page]="this" />
    }`,
})
class Page extends PageBase {
  override service = service;
  override getFunc = operationOf(service, 'get');
  override usePrt = false;
}

describe.each([
  ['panel', Panel],
  ['page', Page],
])('a %s that could not be read', (_, screen) => {
  async function openFailed() {
    setUpViews({ screen: { view: {} } });
    const router = TestBed.inject(Router);
    await router.navigateByUrl('/');
    service.get.mockRejectedValue(new ReadFailure('no'));
    const { fixture } = await openScreen<Panel | Page>(screen, { viewName: 'screen' });
    const element: HTMLElement = fixture.nativeElement;
    return { router, element, button: () => element.querySelector('button')! };
  }

  it('is read again at a click, and the button gets the focus back if that fails', async () => {
    const { element, button } = await openFailed();
    let fail!: () => void;
    const reading = new Promise((_, reject) => (fail = () => reject(new ReadFailure('no'))));
    service.get.mockReturnValue(reading);
    button().focus();
    button().click();
    await settle();
    expect(button()).toBeNull();
    fail();
    await settle();
    expect(button()).toBe(document.activeElement);

    service.get.mockResolvedValue('Ana');
    button().click();
    await settle();
    await settle();
    expect(element.textContent.trim()).toBe('Ana');
  });

  it.each<[string, (router: Router) => unknown]>([
    [
      'its address is opened once more',
      (router) => router.navigateByUrl('/', { onSameUrlNavigation: 'reload' }),
    ],
    [
      'the device is connected again',
      () => ['offline', 'online'].forEach((name) => window.dispatchEvent(new Event(name))),
    ],
  ])('is read again when %s', async (_, happen) => {
    const { router, element } = await openFailed();
    service.get.mockResolvedValue('Ana');
    await happen(router);
    await settle();
    await settle();
    expect(element.textContent.trim()).toBe('Ana');
  });

  it.each([
    ['at once', false],
    ['after the next sign-in', true],
  ])('soon after a new sign-in is retried only once, even if that fails %s', async (_, late) => {
    const { server } = setUpViews({ screen: { view: {} } });
    server.on('team', { status: 0, id: 401, message: ['Missing authentication'] });
    const auth = TestBed.inject(AuthService);
    TestBed.runInInjectionContext(() => holdSessionWhile(() => true));
    const loseSession = () => firstValueFrom(TestBed.inject(HttpApiService).read('team'));
    const signIn = async () => {
      expect(auth.held()).toBe(true);
      await auth.goOn({ userId: 7 });
      await settle();
    };
    await loseSession();
    await signIn();
    service.get.mockReset().mockRejectedValueOnce(new ReadFailure('no'));
    service.get.mockImplementation(async () => {
      await loseSession();
      if (late) await firstValueFrom(auth.holdEnded);
      throw new ReadFailure('no');
    });
    const { fixture } = await openScreen<Panel | Page>(screen, { viewName: 'screen' });
    await signIn();
    expect(service.get).toHaveBeenCalledTimes(2);
    expect(fixture.nativeElement.textContent).toContain('Tentar de novo');
  });
});

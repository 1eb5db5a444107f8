import { ElementRef } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { DeviceScanner } from '@device/device-scanner';
import { setUpClient, settle, shownMessage } from '@testing/test-client';
import { KelNgUiQrScanner } from './qr-scanner';

/** Clicks the scan button on a fake device. All works well there, unless `how` overrides it. */
async function scan(how: Partial<DeviceScanner> = {}) {
  const codes = new Subject<string>();
  const device = {
    camera: false,
    prepare: async () => ({ authorized: true, denied: false }),
    scan: () => codes,
    show: async () => void (device.camera = true),
    hide: async () => void (device.camera = false),
    openSettings: vi.fn(),
    ...how,
  };
  setUpClient({}, [{ provide: DeviceScanner, useValue: device }]);
  const fixture = TestBed.createComponent(KelNgUiQrScanner);
  const host = document.createElement('div');
  fixture.componentRef.setInput('componentstoHidden', [new ElementRef(host)]);
  fixture.componentRef.setInput('QRScannerIndispMsg', 'Sem câmara');
  const read: string[] = [];
  fixture.componentInstance.scanAccept.subscribe((text) => read.push(text));
  await settle();
  const [trigger, cancel] = fixture.nativeElement.querySelectorAll('button');
  trigger.click();
  await settle();
  const state = () => ({
    camera: device.camera,
    listening: codes.observed,
    pageHidden: host.style.visibility === 'hidden',
    cancel: cancel.style.visibility === 'visible',
  });
  return { fixture, device, codes, read, cancel, state };
}

const IDLE = { camera: false, listening: false, pageHidden: false, cancel: false };
const fail = () => Promise.reject(new Error('broken'));
type Scan = Awaited<ReturnType<typeof scan>>;

describe('the QR scanner', () => {
  it.each([
    ['a code', ({ codes }: Scan) => ['one', 'two'].forEach((text) => codes.next(text)), ['one']],
    ['the cancel button', ({ cancel }: Scan) => cancel.click(), []],
    ['leaving the screen', ({ fixture }: Scan) => fixture.destroy(), []],
  ])('shows the page again after %s', async (_, end, texts) => {
    const running = await scan();
    expect(running.state()).toEqual({
      camera: true,
      listening: true,
      pageHidden: true,
      cancel: true,
    });
    expect(document.body.style.backgroundColor).toBe('transparent');
    end(running);
    await settle();
    expect([running.state(), running.read]).toEqual([IDLE, texts]);
    expect(document.body.style.backgroundColor).toBe('rgb(255, 255, 255)');
  });

  it.each([
    ['is denied', { prepare: async () => ({ authorized: false, denied: true }) }, 1, ''],
    ['is undecided', { prepare: async () => ({ authorized: false, denied: false }) }, 0, ''],
    ['is missing', { prepare: fail }, 0, 'Sem câmara'],
    ['fails to show', { show: fail }, 0, 'Sem câmara'],
  ])('leaves the page as it was when the camera %s', async (_, how, settingsOpened, message) => {
    vi.spyOn(console, 'warn').mockImplementationOnce(() => {});
    const { device, state } = await scan(how);
    expect([state(), await shownMessage()]).toEqual([IDLE, message]);
    expect(device.openSettings).toHaveBeenCalledTimes(settingsOpened);
  });
});

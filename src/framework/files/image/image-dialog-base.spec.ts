import type { ComponentType } from '@angular/cdk/portal';
import { TestBed } from '@angular/core/testing';
import { MatDialog } from '@angular/material/dialog';
import { settle, setUpClient, shownMessage } from '@testing/test-client';
import { KelNgUiFileCropDialogComponent } from './crop-dialog';
import { KelNgUiFileWebcamDialogComponent } from './webcam-dialog';

function open<T>(dialog: ComponentType<T>, given: object, labels: Record<string, string> = {}) {
  setUpClient({ api: '' });
  const edit = Object.fromEntries(Object.entries(labels).map(([key, label]) => [key, { label }]));
  const data = { viewConfig: { view: {}, edit, insert: {} }, mode: 'EDIT', ...given };
  return TestBed.inject(MatDialog).open(dialog, { data }).componentInstance;
}

function plugIn(getUserMedia: (wish: { video: { deviceId?: { exact: string } } }) => unknown) {
  const devices = ['front', 'back'].map((deviceId) => ({ kind: 'videoinput', deviceId }));
  const mediaDevices = { getUserMedia, enumerateDevices: async () => devices };
  Object.defineProperty(navigator, 'mediaDevices', { value: mediaDevices, configurable: true });
}

describe('the crop dialog', () => {
  it.each([
    [{}, {}, { aspectRatio: 16 / 9, imageQuality: 92, resizeToWidth: 256, resizeToHeight: 0 }],
    [{}, { imageHeightResize: '72' }, { resizeToWidth: 256, resizeToHeight: 0 }],
    [
      {},
      { imageType: 'square', imageWidthResize: '0', imageQuality: 'x' },
      { aspectRatio: 1, resizeToWidth: 256, imageQuality: 92 },
    ],
    [
      { imageWidthResize: '0' },
      { imageWidthResize: '300', imageHeightResize: '90' },
      { resizeToWidth: 0, resizeToHeight: 90 },
    ],
  ])('takes its settings from %j, then from the labels %j', (given, labels, settings) => {
    expect(open(KelNgUiFileCropDialogComponent, given, labels)).toMatchObject(settings);
  });

  it('cannot be confirmed when the file is no image', async () => {
    const dialog = open(KelNgUiFileCropDialogComponent, { file: new File(['x'], 'a.png') });
    await settle();
    expect(await shownMessage()).toBe('Load Image Failed');
    expect(dialog.isFormValid()).toBe(false);
  });
});

describe('the camera dialog', () => {
  afterEach(() => Reflect.deleteProperty(navigator, 'mediaDevices'));

  it.each([
    [{ imageQuality: '80' }, '5', 0.8],
    [{}, '100', 0.1],
    [{}, '', 0.92],
  ])('reads the quality %j, else the label "%s", as %d', (given, imageQuality, quality) => {
    expect(open(KelNgUiFileWebcamDialogComponent, given, { imageQuality }).imageQuality).toBe(
      quality,
    );
  });

  it('moves to the next camera, and switches the former off', async () => {
    const stopped: string[] = [];
    plugIn(async ({ video }) => {
      const deviceId = video.deviceId?.exact ?? 'front';
      const tracks = [{ getSettings: () => ({ deviceId }), stop: () => stopped.push(deviceId) }];
      return { getTracks: () => tracks, getVideoTracks: () => tracks };
    });
    const dialog = open(KelNgUiFileWebcamDialogComponent, {});
    await settle();
    document.querySelector<HTMLElement>('[aria-label="Mudar de câmara"]')?.click();
    await settle();
    expect([dialog.deviceId, stopped]).toEqual(['back', ['front']]);
  });

  it.each([
    ['NotAllowedError', 'Acesso à camera não foi autorizado pelo utilizador', 0],
    ['NotFoundError', '', 1],
  ])('after a %s says "%s"', async (name, message, dialogsLeft) => {
    plugIn(() => Promise.reject({ name }));
    open(KelNgUiFileWebcamDialogComponent, {});
    await settle();
    expect(await shownMessage()).toBe(message);
    expect(TestBed.inject(MatDialog).openDialogs).toHaveLength(dialogsLeft);
  });
});

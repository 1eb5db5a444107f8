import { TestBed } from '@angular/core/testing';
import { DeviceFiles } from '@device/device-files';
import { DeviceStorage } from '@device/device-storage';
import { setUpClient, shownMessage } from '@testing/test-client';
import { FileMobileService } from './file-mobile-service';

const phone = vi.hoisted(() => ({
  writeFile: vi.fn(),
  deleteFile: vi.fn(),
  stat: vi.fn(),
  mkdir: vi.fn(),
  rmdir: vi.fn(),
  open: vi.fn(),
  getPhoto: vi.fn(),
}));
vi.mock('@capacitor/filesystem', () => ({ Filesystem: phone }));
vi.mock('@capacitor-community/file-opener', () => ({ FileOpener: phone }));
vi.mock('@capacitor/camera', () => ({ Camera: phone, CameraResultType: {}, CameraSource: {} }));

function setUp(platform = 'android') {
  vi.stubGlobal('Capacitor', {
    getPlatform: () => platform,
    convertFileSrc: (uri: string) => `shown:${uri}`,
  });
  for (const operation of Object.values(phone)) operation.mockReset().mockResolvedValue({});
  phone.stat.mockRejectedValue(new Error('No such folder'));
  phone.writeFile.mockImplementation(async ({ directory, path }) => ({
    uri: `${directory}/${path}`,
  }));
  const storage = { provide: DeviceStorage, useValue: { get: async () => undefined } };
  return { ...setUpClient({}, [storage]), service: TestBed.inject(FileMobileService) };
}

const pdf = (name = 'recibo.pdf') => new File(['abc'], name, { type: 'application/pdf' });

describe('FileMobileService on a phone', () => {
  afterEach(() => vi.unstubAllGlobals());

  it.each([
    ['android', 'recibo.pdf', 'DOCUMENTS/TARVELO/recibo.pdf'],
    ['android', '../../recibo.pdf', 'DOCUMENTS/TARVELO/recibo.pdf'],
    ['ios', 'recibo.pdf', 'TEMPORARY/recibo.pdf'],
  ])('on %s saves %s as %s and opens it', async (platform, name, filePath) => {
    await setUp(platform).service.createFile(pdf(name));
    expect(phone.writeFile.mock.lastCall?.[0].data).toBe(btoa('abc'));
    expect(phone.open).toHaveBeenCalledWith({ filePath, contentType: 'application/pdf' });
    expect(await shownMessage()).toBe('');
  });

  it.each([
    ['writeFile', '', 'Sem permissões para gravar ficheiros'],
    ['deleteFile', '', ''],
    ['mkdir', '', 'Falha a criar directório'],
    ['open', '8', 'Não existe aplicação instalada para abrir ficheiros to tipo PDF'],
    ['open', '9', 'Falha a abrir o ficheiro'],
  ] as const)('stops when %s fails with code "%s"', async (operation, code, message) => {
    const { service } = setUp();
    phone[operation].mockRejectedValue({ code });
    await service.createFile(pdf());
    expect(await shownMessage()).toBe(message);
    expect(phone.writeFile).toHaveBeenCalledTimes(operation === 'open' ? 2 : 1);
  });

  it("saves beside an earlier installation's file, and opens the new one", async () => {
    const { service } = setUp();
    const save = phone.writeFile.getMockImplementation()!;
    phone.writeFile.mockImplementation(async (file) => {
      if (/TARVELO\/(2-)?recibo/.test(file.path)) throw new Error('EACCES');
      return save(file);
    });
    await service.createFile(pdf());
    const filePath = 'DOCUMENTS/TARVELO/3-recibo.pdf';
    expect(phone.open).toHaveBeenCalledWith({ filePath, contentType: 'application/pdf' });
    expect(await shownMessage()).toBe('');
  });

  it.each([
    ['EACCES', 9],
    ['ENOSPC', 1],
  ])('says so when nothing can be written (%s)', async (cause, tries) => {
    const { service } = setUp();
    phone.writeFile.mockRejectedValue(new Error(cause)).mockResolvedValueOnce({});
    await service.createFile(pdf());
    expect(await shownMessage()).toBe('Falha a gravar ficheiro');
    expect(phone.writeFile).toHaveBeenCalledTimes(1 + tries);
  });

  it.each(['..', 'pasta/'])('refuses the name "%s"', async (name) => {
    await setUp().service.createFile(pdf(name));
    expect(await shownMessage()).toBe('Falha a gravar ficheiro');
    expect(phone.writeFile).not.toHaveBeenCalled();
  });

  it('gives pictures of one name their own previews, and removes these and the photos', async () => {
    const { service } = setUp();
    expect(await service.readFile(pdf('image.jpg'))).toBe('shown:CACHE/previews/1-image.jpg');
    expect(await service.readFile(pdf('../image.jpg'))).toBe('shown:CACHE/previews/2-image.jpg');
    await TestBed.inject(DeviceFiles).removePictures();
    // Any other folder named `Pictures` contains the user's own photos.
    expect(phone.rmdir.mock.calls.flat()).toEqual([
      { directory: 'CACHE', path: 'previews', recursive: true },
      { directory: 'EXTERNAL', path: 'Pictures', recursive: true },
    ]);
  });

  it('reads a photo from the device, and is silent when the user cancels', async () => {
    const { service, server } = setUp();
    server.on('capacitor://', new Blob(['jpeg']));
    phone.getPhoto.mockResolvedValueOnce({ webPath: 'capacitor://localhost/tmp/photo-1.jpg' });
    expect(await service.camera()).toMatchObject({
      name: 'photo-1.jpg',
      type: 'image/jpeg',
      size: 4,
    });

    phone.getPhoto.mockRejectedValueOnce('User cancelled');
    expect(await service.camera()).toBeUndefined();
    expect(await shownMessage()).toBe('');
  });
});

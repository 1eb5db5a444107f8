import { TestBed } from '@angular/core/testing';
import { DeviceStorage } from './device-storage';

const phone = vi.hoisted(() => {
  const store = () => ({ entries: new Map<string, string>(), fails: false });
  return { plain: store(), vault: store() };
});
vi.mock('@capacitor/preferences', () => ({
  Preferences: {
    get: async ({ key }: { key: string }) => ({ value: phone.plain.entries.get(key) ?? null }),
    set: async ({ key, value }: { key: string; value: string }) =>
      void phone.plain.entries.set(key, value),
    remove: async ({ key }: { key: string }) => void phone.plain.entries.delete(key),
  },
}));
vi.mock('@aparajita/capacitor-secure-storage', () => {
  const { entries } = phone.vault;
  const open = async () => {
    if (phone.vault.fails) throw new Error('osError');
    return entries;
  };
  return {
    SecureStorage: {
      getItem: async (key: string) => (await open()).get(key) ?? null,
      setItem: async (key: string, value: string) => void (await open()).set(key, value),
      removeItem: async (key: string) => void (await open()).delete(key),
    },
  };
});

const TOKEN = 'jwt@http://hr/';

const enterShell = (...plugins: string[]) =>
  vi.stubGlobal('Capacitor', {
    getPlatform: () => 'ios',
    PluginHeaders: plugins.map((name) => ({ name })),
  });

/** The app, started once more on the same phone. */
function restart(): DeviceStorage {
  TestBed.resetTestingModule();
  return TestBed.inject(DeviceStorage);
}

describe("a phone's storage", () => {
  beforeEach(() => {
    enterShell('SecureStorage');
    phone.plain.entries.clear();
    phone.vault.entries.clear();
    phone.vault.fails = false;
  });
  afterEach(() => vi.unstubAllGlobals());

  it('keeps a token in the vault alone, and a server outside it', async () => {
    await restart().set(TOKEN, 'secret');
    await restart().set('server', 'http://hr/');
    expect([...phone.plain.entries.values()]).not.toContain('secret');
    expect([...phone.vault.entries.values()]).toEqual(['secret']);
    expect(await restart().get(TOKEN)).toBe('secret');
    await restart().remove(TOKEN);
    expect([await restart().get(TOKEN), phone.vault.entries.size]).toEqual([undefined, 0]);
  });

  it('moves a token of an earlier version into the vault', async () => {
    phone.plain.entries.set(TOKEN, 'secret');
    expect(await restart().get(TOKEN)).toBe('secret');
    expect([...phone.plain.entries.values()]).not.toContain('secret');
    expect(await restart().get(TOKEN)).toBe('secret');
  });

  it('ignores a token that a removed app has left in the vault', async () => {
    phone.vault.entries.set(TOKEN, 'secret');
    expect(await restart().get(TOKEN)).toBeUndefined();
  });

  it.each([
    ['fails', ['SecureStorage'], 0],
    ['is missing, and logs that', [], 1],
  ])('keeps a token until the app ends if the vault %s', async (_, plugins, errors) => {
    const told = vi.spyOn(console, 'error').mockReturnValue();
    enterShell(...plugins);
    phone.vault.fails = true;
    const storage = restart();
    expect(told).toHaveBeenCalledTimes(errors);
    await storage.set(TOKEN, 'secret');
    expect([await storage.get(TOKEN), phone.plain.entries.size]).toEqual(['secret', 0]);
    await storage.remove(TOKEN);
    expect(await storage.get(TOKEN)).toBeUndefined();
  });
});

it('keeps a token until a reload if the browser blocks site data', async () => {
  for (const kind of ['localStorage', 'sessionStorage'] as const) {
    vi.spyOn(window, kind, 'get').mockImplementation(() => {
      throw new DOMException('Access is denied for this document.', 'SecurityError');
    });
  }
  const storage = restart();
  for (const key of [TOKEN, 'atProvider'] as const) {
    expect(await storage.get(key)).toBeUndefined();
    await storage.set(key, 'secret');
    expect(await storage.get(key)).toBe('secret');
    await storage.remove(key);
    expect(await storage.get(key)).toBeUndefined();
  }
});

import type { Page } from '@playwright/test';

interface Bridge {
  calls: { name: string; options?: Record<string, unknown> }[];
  /** By "Plugin.method"; an `error` makes the call fail. */
  replies: Record<string, object>;
  emit(event: string, data?: object): void;
}
declare const nativeShell: Bridge;

/** Runs in the page. Simulates what the Android app adds there before the client's scripts run. */
function installBridge(replies: Bridge['replies']) {
  const listeners: { event: unknown; callback(data: unknown): void }[] = [];
  const bridge: Bridge = {
    calls: [],
    replies,
    emit: (event, data) => listeners.forEach((l) => l.event === event && l.callback(data)),
  };
  const plugins = {
    App: ['minimizeApp'],
    BarcodeScanner: ['isSupported', 'requestPermissions', 'startScan', 'stopScan', 'openSettings'],
    FirebaseAnalytics: ['logEvent'],
    FirebaseMessaging: ['getToken'],
    Network: ['getStatus'],
    Preferences: ['get', 'set', 'remove'],
    SecureStorage: ['internalGetItem', 'internalSetItem', 'internalRemoveItem'],
    SplashScreen: ['hide'],
  };
  const Capacitor = {
    getPlatform: () => 'android',
    PluginHeaders: Object.entries(plugins).map(([name, methods]) => ({
      name,
      methods: [
        ...methods.map((method) => ({ name: method, rtype: 'promise' })),
        { name: 'addListener', rtype: 'callback' },
        { name: 'removeListener', rtype: 'callback' },
      ],
    })),
    async nativePromise(plugin: string, method: string, options: Record<string, string>) {
      const name = `${plugin}.${method}`;
      bridge.calls.push({ name, options });
      if (name === 'Preferences.get') return { value: localStorage.getItem(options['key']) };
      if (name === 'Preferences.set') localStorage.setItem(options['key'], options['value']);
      if (name === 'Preferences.remove') localStorage.removeItem(options['key']);
      const secret = options?.['prefixedKey'];
      if (name.endsWith('.internalGetItem')) return { data: localStorage.getItem(secret) };
      if (name.endsWith('.internalSetItem')) localStorage.setItem(secret, options['data']);
      if (name.endsWith('.internalRemoveItem')) localStorage.removeItem(secret);
      // eslint-disable-next-line @typescript-eslint/only-throw-error -- the native bridge rejects with plain objects
      if ('error' in (bridge.replies[name] ?? {})) throw bridge.replies[name];
      return bridge.replies[name];
    },
    nativeCallback(
      _: string,
      method: string,
      options: Record<string, unknown>,
      callback: () => void,
    ) {
      if (method === 'addListener')
        return listeners.push({ event: options['eventName'], callback }) - 1;
      return delete listeners[Number(options['callbackId'])];
    },
  };
  Object.assign(window, { Capacitor, androidBridge: {}, nativeShell: bridge });
}

/** Makes the page believe that it runs in the Android app. Call it before the page opens. */
export async function enterNativeShell(page: Page, replies: Bridge['replies'] = {}) {
  await page.addInitScript(installBridge, {
    'Network.getStatus': { connected: true },
    'BarcodeScanner.isSupported': { supported: true },
    'BarcodeScanner.requestPermissions': { camera: 'granted' },
    ...replies,
  });
  return {
    emit: (event: string, data: object = {}) =>
      page.evaluate((args) => nativeShell.emit(args.event, args.data), { event, data }),
    /** The options of each call of "Plugin.method" so far. */
    calls: async (name: string) =>
      (await page.evaluate(() => nativeShell.calls))
        .filter((call) => call.name === name)
        .map((call) => call.options),
  };
}

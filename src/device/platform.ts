export type Platform = 'android' | 'ios' | 'web';

interface Bridge {
  getPlatform?(): Platform;
  convertFileSrc?(uri: string): string;
  PluginHeaders?: { name: string }[];
}

/** The phone app's global object. Read directly, so that a browser never loads Capacitor's code. */
const bridge = () => (globalThis as { Capacitor?: Bridge }).Capacitor;

export const platform = (): Platform => bridge()?.getPlatform?.() ?? 'web';

/** The address at which the page can read a file of the device. */
export const pageAddressOf = (uri: string) => bridge()?.convertFileSrc?.(uri) ?? uri;

export const isNative = () => platform() !== 'web';

/** Whether the phone app was built with this plugin's native code. */
export const hasPlugin = (name: string) =>
  !!bridge()?.PluginHeaders?.some((plugin) => plugin.name === name);

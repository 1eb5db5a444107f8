export type Platform = 'android' | 'ios' | 'web';

interface Bridge {
  getPlatform?(): Platform;
  convertFileSrc?(uri: string): string;
  PluginHeaders?: { name: string }[];
}

/** The native shell's own bridge is asked, so that a browser never loads any of Capacitor. */
const bridge = () => (globalThis as { Capacitor?: Bridge }).Capacitor;

export const platform = (): Platform => bridge()?.getPlatform?.() ?? 'web';

/** The address at which the page can read a file of the device. */
export const pageAddressOf = (uri: string) => bridge()?.convertFileSrc?.(uri) ?? uri;

export const isNative = () => platform() !== 'web';

/** Whether the app's shell was built with the native half of a plugin. */
export const hasPlugin = (name: string) =>
  !!bridge()?.PluginHeaders?.some((plugin) => plugin.name === name);

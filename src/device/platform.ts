export type Platform = 'android' | 'ios' | 'web';

/** Asked of the native shell's own bridge, so that a browser never loads any of Capacitor. */
export function platform(): Platform {
  const bridge = (globalThis as { Capacitor?: { getPlatform?(): Platform } }).Capacitor;
  return bridge?.getPlatform?.() ?? 'web';
}

export const isNative = () => platform() !== 'web';

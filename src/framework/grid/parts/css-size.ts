import type { Size } from '../rules/grid-config';

/** A configured size for a style binding. Null for "auto", so that the stylesheet decides. */
export function cssSize(size: Size | undefined): string | null {
  if (typeof size === 'number') return `${size}px`;
  return size && size !== 'auto' ? size : null;
}

import type { Setting } from '../file-settings';

/** Width by height. */
export const aspectRatioOf = (imageType: Setting) =>
  imageType === 'round' || imageType === 'square' ? 1 : 16 / 9;

/** The classes that shape a tile. */
export const shapeClasses = (imageType: Setting) => ({
  avatar: imageType === 'round',
  aspect1: aspectRatioOf(imageType) === 1,
});

/** Quoted, since the address holds a name or MIME type that someone else may have chosen. */
export const cssImage = (address: string) => address && `url(${JSON.stringify(address)})`;

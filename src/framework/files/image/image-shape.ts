import type { Setting } from '../file-settings';

export const aspectRatioOf = (imageType: Setting) =>
  imageType === 'round' || imageType === 'square' ? 1 : 16 / 9;

/** The CSS classes of an image tile: see `image-tile.scss`. */
export const shapeClasses = (imageType: Setting) => ({
  avatar: imageType === 'round',
  aspect1: aspectRatioOf(imageType) === 1,
});

/** Quotes the address, since it may contain a name or MIME type that somebody else has chosen. */
export const cssImage = (address: string) => address && `url(${JSON.stringify(address)})`;

import type { Setting } from '../file-settings';

export const aspectRatioOf = (imageType: Setting) =>
  imageType === 'round' || imageType === 'square' ? 1 : 16 / 9;

/** The CSS classes of an image tile: see `image-tile.scss`. */
export const shapeClasses = (imageType: Setting) => ({
  avatar: imageType === 'round',
  aspect1: aspectRatioOf(imageType) === 1,
});

/** Quotes the address: a ")" in the file's name or MIME type would otherwise end the `url()`. */
export const cssImage = (address: string) => address && `url(${JSON.stringify(address)})`;

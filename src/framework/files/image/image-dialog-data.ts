import type { FileDialogData } from '../file-dialog-base';
import type { Setting } from '../file-settings';

/** For a missing setting, the view's label of that name counts, from the part for `mode`. */
export interface WebcamDialogData extends FileDialogData {
  /** "round", "square" or "panoramic". */
  imageType?: Setting;
  /**
   * For the camera, the digits after the decimal point ("9" is 0.9); for the cropper, a percentage.
   */
  imageQuality?: Setting;
}

export interface CropDialogData extends WebcamDialogData {
  /** The width in pixels to which a wider crop is scaled down. */
  imageWidthResize?: Setting;
  /** Counts only when the width is "0". */
  imageHeightResize?: Setting;
  file: File;
}

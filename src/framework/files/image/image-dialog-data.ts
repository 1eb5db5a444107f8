import type { FileDialogData } from '../file-dialog-base';
import type { Setting } from '../file-settings';

/** A setting that is not given comes from the label of that name, in the part of the view that `mode` names. */
export interface WebcamDialogData extends FileDialogData {
  /** "round", "square" or "panoramic". */
  imageType?: Setting;
  /** For the camera, the digits after the decimal point; for the cropper, a percentage. */
  imageQuality?: Setting;
}

export interface CropDialogData extends WebcamDialogData {
  /** The width in pixels to which a wider crop is scaled down. */
  imageWidthResize?: Setting;
  /** Counts only when the width is "0". */
  imageHeightResize?: Setting;
  file: File;
}

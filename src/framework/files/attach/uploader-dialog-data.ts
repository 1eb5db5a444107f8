import type { AbstractControl } from '@angular/forms';
import type { FileDialogData } from '../file-dialog-base';
import type { ProcessId, WfmDocument } from '../wfm-document';

/**
 * The attach dialogs take all their texts, switches and limits from the opener's view file: from
 * `view` in the mode "view", else from `edit` when they are given an `id` (only the field kind
 * "fileDialog" gives one), else from **`insert`**. So a screen with an attach button ships these
 * keys in `insert`, even if it never inserts anything. Copy them from
 * `app/sample/viewconfigs/pt/ficheirosViewConfig.json`.
 *
 * | key                       | what is read                                                       |
 * | ------------------------- | ------------------------------------------------------------------ |
 * | `attachBtn`, `closeBtn`   | `label`, `visible`: the title and the close button                 |
 * | `upload`                  | `visible` (files can be added), `label`, `multiple`, `maximumFileSize`, `supportedFiles` |
 * | `download`, `remove`      | `visible`: that button on each file                                |
 * | `crop`, `webcam`          | `visible`: likewise, in the browser's dialog only                  |
 * | `imageType`, `imageQuality`, `imageWidthResize`, `imageHeightResize` | `label`: the setting    |
 * | `cancelBtn`, `confirmBtn` | `label`, `visible`: the buttons of the crop and camera dialogs     |
 * | `confirmTitle`, `confirmMessage` | `label`: the question before Escape closes a changed dialog |
 *
 * The general view gives every screen the last two rows and `closeBtn`.
 */
export interface UploaderDialogData extends FileDialogData {
  /** Holds the list of files. The dialog works on this very control. */
  controller: AbstractControl;
  /** The process whose documents fill an empty control. */
  wfProcId?: ProcessId;
  /** What the control lacks, because it could not be read. See `UnreadFiles`. */
  unread?: () => readonly WfmDocument[] | undefined;
  readAgain?: () => void;
}

import type { AbstractControl } from '@angular/forms';
import type { FileDialogData } from '../file-dialog-base';
import type { ProcessId, WfmDocument } from '../wfm-document';

/**
 * The attach dialogs read their labels, switches and limits from the opener's view file. In the
 * mode "view" they use its part `view`. In other modes they use `edit` if they are given an `id`,
 * which only the field kind "fileDialog" does, and otherwise **`insert`**. So a screen with an
 * attach button needs these keys in `insert`, even if it never inserts anything. Copy them from
 * `app/sample/viewconfigs/pt/ficheirosViewConfig.json`.
 *
 * | key                              | what is read                                              |
 * | -------------------------------- | --------------------------------------------------------- |
 * | `attachBtn`, `closeBtn`          | `label`, `visible`: the title and the close button        |
 * | `upload`                         | `visible`: whether files can be added                     |
 * | `upload`                         | `label`, `multiple`, `maximumFileSize`, `supportedFiles`  |
 * | `download`, `remove`             | `visible`: that button on each file                       |
 * | `crop`, `webcam`                 | `visible`: likewise, in the browser's dialog only         |
 * | `imageType`, `imageQuality`      | `label`: the setting                                      |
 * | `imageWidthResize`, `imageHeightResize` | `label`: the setting                               |
 * | `cancelBtn`, `confirmBtn`        | `label`, `visible`: buttons of the crop and camera dialog |
 * | `confirmTitle`, `confirmMessage` | `label`: asked by the crop and camera dialog on Escape    |
 *
 * The general view gives every screen the last two rows and `closeBtn`.
 */
export interface UploaderDialogData extends FileDialogData {
  /** The opener's control with the list of files. The dialog changes it directly. */
  controller: AbstractControl;
  /** The process whose documents fill an empty control. */
  wfProcId?: ProcessId;
  /** The documents that could not be read. See `UnreadFiles`. */
  unread?: () => readonly WfmDocument[] | undefined;
  readAgain?: () => void;
}

export interface EditorConfig {
  editable?: boolean;
  spellcheck?: boolean;
  /** The editing area's height, as a CSS length. */
  height?: string;
  minHeight?: string;
  /** The whole editor's width, as a CSS length. */
  width?: string;
  minWidth?: string;
  translate?: string;
  enableToolbar?: boolean;
  showToolbar?: boolean;
  placeholder?: string;
  imageEndPoint?: string;
  /** The names of the buttons to show. Their order and groups don't matter. `[]` shows all. */
  toolbar?: string[][];
}

export const defaultEditorConfig = (): Required<EditorConfig> => ({
  editable: true,
  spellcheck: true,
  height: 'auto',
  minHeight: '0',
  width: 'auto',
  minWidth: '0',
  translate: 'yes',
  enableToolbar: true,
  showToolbar: true,
  placeholder: 'Enter text here...',
  imageEndPoint: '',
  toolbar: [
    ['bold', 'italic', 'underline', 'strikeThrough', 'superscript', 'subscript'],
    ['fontName', 'fontSize', 'color'],
    ['justifyLeft', 'justifyCenter', 'justifyRight', 'justifyFull', 'indent', 'outdent'],
    ['cut', 'copy', 'delete', 'removeFormat', 'undo', 'redo'],
    [
      'paragraph',
      'blockquote',
      'removeBlockquote',
      'horizontalLine',
      'orderedList',
      'unorderedList',
    ],
    ['link', 'unlink', 'image', 'video'],
  ],
});

/** Completes `record` in place: the editor's `inputs` override it, and `defaults` fill the rest. */
export function getEditorConfiguration(
  record: EditorConfig,
  defaults: Required<EditorConfig>,
  inputs: EditorConfig,
): EditorConfig {
  for (const key of Object.keys(defaults) as (keyof EditorConfig)[]) {
    const value = [inputs[key], record[key], defaults[key]].find((given) => given !== undefined);
    Reflect.set(record, key, value);
  }
  return record;
}

export function canEnableToolbarOptions(name: string, toolbar: EditorConfig['toolbar']): boolean {
  if (!name || !toolbar) return false;
  return toolbar.length === 0 || toolbar.some((group) => group.includes(name));
}

/** The editing area's `resize` style. */
export function canResize(resizer: string): 'vertical' | false {
  return resizer === 'basic' && 'vertical';
}

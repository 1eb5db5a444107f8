export interface ToolbarButton {
  /** Its name in the configuration's `toolbar`. */
  name: string;
  icon: string;
  /** The key of its tooltip in the toolbar's view file. */
  key: string;
  command: string;
}

function button(name: string, icon: string, key: string, command = name): ToolbarButton {
  return { name, icon, key, command };
}

export const BUTTON_GROUPS: ToolbarButton[][] = [
  [
    button('bold', 'format_bold', 'boldIcon'),
    button('italic', 'format_italic', 'italicIcon'),
    button('underline', 'format_underlined', 'underlineIcon'),
    button('strikeThrough', 'format_strikethrough', 'strikethroughIcon'),
  ],
  [
    button('justifyLeft', 'format_align_left', 'alignLeftIcon'),
    button('justifyCenter', 'format_align_center', 'alignCenterIcon'),
    button('justifyRight', 'format_align_right', 'alignRightIcon'),
    button('justifyFull', 'format_align_justify', 'alignJustifyIcon'),
    button('indent', 'format_indent_increase', 'indentIncreaseIcon'),
    button('outdent', 'format_indent_decrease', 'indentDecreaseIcon'),
  ],
  [
    button('removeFormat', 'format_clear', 'formatClearIcon'),
    button('undo', 'undo', 'undoIcon'),
    button('redo', 'redo', 'redoIcon'),
  ],
  [
    button('horizontalLine', 'remove', 'removeIcon', 'insertHorizontalRule'),
    button('unorderedList', 'format_list_bulleted', 'listBulletedIcon', 'insertUnorderedList'),
    button('orderedList', 'format_list_numbered', 'listNumberedIcon', 'insertOrderedList'),
  ],
  [button('link', 'link', 'linkIcon'), button('unlink', 'link_off', 'linkOffIcon')],
];

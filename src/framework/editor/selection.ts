const EDITABLE = '[contenteditable]';

export function saveSelection(): Range | undefined {
  const selection = window.getSelection();
  return selection?.rangeCount ? selection.getRangeAt(0) : undefined;
}

/**
 * Runs a command that changes no text, and keeps the caret in its place. Chromium moves it to the
 * start of a line that becomes a list item.
 */
export function keepCaret(run: () => void): void {
  const selection = window.getSelection();
  const area = selection?.isCollapsed && selection.anchorNode?.parentElement?.closest(EDITABLE);
  const place = area ? textBefore(selection, area) : 0;
  run();
  if (!area || textBefore(selection, area) >= place) return;
  const texts = document.createTreeWalker(area, NodeFilter.SHOW_TEXT);
  let left = place;
  while (texts.nextNode()) {
    const { length } = texts.currentNode as Text;
    if (left <= length) return selection.collapse(texts.currentNode, left);
    left -= length;
  }
}

function textBefore({ anchorNode, anchorOffset }: Selection, area: Element): number {
  if (!anchorNode) return 0;
  const range = document.createRange();
  range.setStart(area, 0);
  range.setEnd(anchorNode, anchorOffset);
  return range.toString().length;
}

export function restoreSelection(range: Range | undefined): boolean {
  const selection = window.getSelection();
  if (!range || !selection) return false;
  selection.removeAllRanges();
  selection.addRange(range);
  return true;
}

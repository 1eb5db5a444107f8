export function saveSelection(): Range | undefined {
  const selection = window.getSelection();
  return selection?.rangeCount ? selection.getRangeAt(0) : undefined;
}

export function restoreSelection(range: Range | undefined): boolean {
  const selection = window.getSelection();
  if (!range || !selection) return false;
  selection.removeAllRanges();
  selection.addRange(range);
  return true;
}

/** Up to this many rows are drawn whole. */
const SHORT = 50;
/** Rows beyond each edge of the view, so that neither a quick scroll nor the Tab key finds a gap. */
const MARGIN = 8;

/** Which of `count` rows of one height are drawn while `top` pixels of them are scrolled away. */
export function rowWindow(count: number, rowHeight: number, top: number, viewHeight: number) {
  if (count <= SHORT) return { start: 0, end: count };
  const first = Math.min(Math.floor(top / rowHeight), count - 1);
  const end = first + Math.ceil(viewHeight / rowHeight) + MARGIN;
  return { start: Math.max(first - MARGIN, 0), end: Math.min(end, count) };
}

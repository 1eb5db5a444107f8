/** A page of up to this many rows is rendered completely. */
const SHORT = 50;
/** Extra rows beyond each edge of the view, so that quick scrolling and the Tab key find no gap. */
const MARGIN = 8;

/** Which of `count` rows of equal height to render, once scrolled down by `top` pixels. */
export function rowWindow(count: number, rowHeight: number, top: number, viewHeight: number) {
  if (count <= SHORT) return { start: 0, end: count };
  const first = Math.min(Math.floor(top / rowHeight), count - 1);
  const end = first + Math.ceil(viewHeight / rowHeight) + MARGIN;
  return { start: Math.max(first - MARGIN, 0), end: Math.min(end, count) };
}

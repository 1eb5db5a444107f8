export interface Box {
  left: number;
  top: number;
  right: number;
  bottom: number;
}

export function middleOf({ left, top, right, bottom }: Box): Box {
  return pointAt((left + right) / 2, (top + bottom) / 2);
}

export function pointAt(x: number, y: number): Box {
  return { left: x, top: y, right: x, bottom: y };
}

/**
 * The indexes of the `boxes` that the rectangle between two points touches. A border between two
 * boxes belongs to the right or lower one.
 */
export function touched(boxes: Box[], from: Box, to: Box): number[] {
  const [left, right] = [from.left, to.left].sort((a, b) => a - b);
  const [top, bottom] = [from.top, to.top].sort((a, b) => a - b);
  return boxes.flatMap((box, index) =>
    box.left <= right && box.right > left && box.top <= bottom && box.bottom > top ? [index] : [],
  );
}

/**
 * The index of the box to which an arrow key leads: the next one on the line, or the nearest one on
 * the next line. `from` if there is none.
 */
export function neighbour(boxes: Box[], from: number, key: string): number {
  const own = boxes[from];
  const { left: x, top: y } = middleOf(own);
  const inLine = (box: Box) => box.top <= y && y < box.bottom;
  const liesThatWay: Record<string, (box: Box) => boolean> = {
    ArrowLeft: (box) => inLine(box) && box.right <= x,
    ArrowRight: (box) => inLine(box) && box.left > x,
    ArrowUp: (box) => box.bottom <= y,
    ArrowDown: (box) => box.top > y,
  };
  const [nearest] = boxes
    .filter(liesThatWay[key] ?? (() => false))
    .map((box) => ({
      box,
      down: Math.abs(box.top - own.top),
      across: Math.abs(middleOf(box).left - x),
    }))
    .sort((a, b) => Math.round(a.down - b.down) || a.across - b.across);
  return nearest ? boxes.indexOf(nearest.box) : from;
}

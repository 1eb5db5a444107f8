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

/** Which of `boxes` the rectangle between two points touches. A border belongs to the box after it. */
export function touched(boxes: Box[], from: Box, to: Box): number[] {
  const [left, right] = [from.left, to.left].sort((a, b) => a - b);
  const [top, bottom] = [from.top, to.top].sort((a, b) => a - b);
  return boxes.flatMap((box, index) =>
    box.left <= right && box.right > left && box.top <= bottom && box.bottom > top ? [index] : [],
  );
}

/** Where an arrow key leads: along the line, or to the nearest box of the next line. Else it stays. */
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

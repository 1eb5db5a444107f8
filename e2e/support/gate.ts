/** Holds a reply back: give `delay` to `hr.disturb`, and `open` lets it through. */
export function gate() {
  let open!: () => void;
  return { delay: new Promise<void>((resolve) => (open = resolve)), open };
}

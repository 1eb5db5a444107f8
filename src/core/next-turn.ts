/** Runs `work` in the next turn of the event loop. All such work shares one queue and keeps its order. */
export function nextTurn(work: () => void): void {
  setTimeout(work);
}

import { ROUND_TRIP_MS } from './network';

export interface Timing {
  start: number;
  end: number;
  /** The requests sent and answered in between. Pictures, fonts and cached files are left out. */
  requests: PerformanceResourceTiming[];
}

export const duration = ({ start, end }: Timing) => end - start;

export const inRoundTrips = (timing: Timing) =>
  Number((duration(timing) / ROUND_TRIP_MS).toFixed(1));

/** The figures of a table's line. "Our" time is the time during which no request is open. */
export function figuresOf(timing: Timing) {
  const { start, requests } = timing;
  let [waiting, busyUntil] = [0, start];
  for (const request of requests.toSorted((a, b) => a.startTime - b.startTime)) {
    waiting += Math.max(0, request.responseEnd - Math.max(request.startTime, busyUntil));
    busyUntil = Math.max(busyUntil, request.responseEnd);
  }
  let [inSequence, chainEnd] = [0, start];
  for (const request of requests.toSorted((a, b) => a.responseEnd - b.responseEnd)) {
    if (request.startTime >= chainEnd)
      [inSequence, chainEnd] = [inSequence + 1, request.responseEnd];
  }
  return {
    'round trips': inRoundTrips(timing),
    ms: Math.round(duration(timing)),
    'our ms': Math.round(duration(timing) - waiting),
    requests: requests.length,
    'in sequence': inSequence,
  };
}

/** One line for each request: when it went out, when it was back, and its path. */
export function waterfallOf({ start, requests }: Timing): string {
  const at = (time: number) => String(Math.round(time - start)).padStart(6);
  return requests
    .map(
      ({ startTime, responseEnd, name }) =>
        `${at(startTime)}${at(responseEnd)}  ${new URL(name).pathname}`,
    )
    .join('\n');
}

import type { Additions } from '../../additions';

/** Between them, the two organisations show both ways of selecting days and both layouts of the year. */
export const additions: Additions = ({ code }) => ({
  parameters: {
    HUX_FENWA_EVENTS:
      code === 'acme' ? 'HOLABSEXWBHRIHTTRARESTTSKDISPOGFOSESSEXPTREXPENSESSCH' : 'HOLABSEXWSCH',
  },
  uiConfig: {
    calendarClick: true,
    ...(code === 'acme' ? { calendarDrag: true } : { calendarOldVersion: true }),
  },
});

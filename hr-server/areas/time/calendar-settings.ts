import type { Additions } from '../../additions';

/**
 * The calendars of the two organisations differ in their events, in how days are selected, and in
 * the year's layout.
 */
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

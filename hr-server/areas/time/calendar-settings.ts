import type { Additions } from '../../additions';

/** Between them, the two organisations show both ways of selecting days and both layouts of the year. */
export const additions: Additions = ({ code }) => ({
  uiConfig: {
    calendarClick: true,
    ...(code === 'acme' ? { calendarDrag: true } : { calendarOldVersion: true }),
  },
});

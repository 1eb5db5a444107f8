// Compares our calendar library with FullCalendar. Both get the same events, in the same run,
// browser and window.
import type { Page } from '@playwright/test';
import { manyEvents } from '../../src/app/sample/calendar/many-events';
import type { Bench } from '../bench-frame/bench';
import { fetchRival } from '../bench-frame/rivals';
import type { Visit } from '../bench-frame/visit';

const COUNTS = [500, 5000, 50_000];
const COMPARED = 5000;

/**
 * Milliseconds from `action` until the browser has painted the first frame in which `isShown` is
 * true. Both are scripts that run in the page.
 */
function timeOf(page: Page, action: string, isShown: string): Promise<number> {
  return page.evaluate(`(async () => {
    await new Promise((done) => setTimeout(done, 500));
    const start = performance.now();
    ${action};
    do await new Promise(requestAnimationFrame); while (!(${isShown}));
    await new Promise((done) => setTimeout(done));
    return performance.now() - start;
  })()`);
}

const textOf = (selector: string) => `document.querySelector('${selector}').textContent`;

async function ours(visit: Visit): Promise<Record<string, number>> {
  const { page } = visit;
  const showMode = async (mode: string, view: string) => {
    await page.click('[data-tour-step=calendar-menu-modes]');
    await visit.click(`[data-tour-step=calendar-mode-${mode}]`, `${view} [role=grid]`);
  };
  const handOver = (count: number) =>
    timeOf(
      page,
      `[...document.querySelectorAll('.switches button')][${COUNTS.indexOf(count)}].click()`,
      `${textOf('output')}.startsWith('${count} ')`,
    );
  const times: Record<string, number> = {};

  await visit.signIn();
  for (const count of COUNTS) {
    // Start each count from an almost empty year, as the measurement of FullCalendar does.
    await visit.open('config', 'app-config');
    await visit.open('Amostras/Calendario', 'kel-ng-calendar [role=grid]');
    await showMode('year', 'calendar-year');
    times[count] = await handOver(count);
  }
  await handOver(COMPARED);
  await showMode('month', 'calendar-month');
  const title = textOf('kel-ng-calendar h2');
  times['month'] = await timeOf(
    page,
    `const before = ${title}; document.querySelector('[data-tour-step=calendar-timenav-${monthDirection()}]').click()`,
    `${title} !== before`,
  );
  return times;
}

async function yardstick({ page }: Visit, modules: string): Promise<Record<string, number>> {
  const day = (date: Date) => date.toLocaleDateString('sv');
  const events = manyEvents(COMPARED, new Date().getFullYear()).map(({ title, first, last }) => ({
    title,
    start: day(first),
    // FullCalendar takes the day after the last one as the end.
    end: day(new Date(last.getFullYear(), last.getMonth(), last.getDate() + 1)),
  }));

  await page.goto('about:blank');
  for (const sheet of ['skeleton', 'themes/classic/theme', 'themes/classic/palette']) {
    await page.addStyleTag({ path: `${modules}/fullcalendar/${sheet}.css` });
  }
  await page.addScriptTag({ path: `${modules}/temporal-polyfill/global.js` });
  for (const script of ['all', 'themes/classic']) {
    await page.addScriptTag({ path: `${modules}/fullcalendar/${script}/global.js` });
  }
  await page.evaluate(`
    window.events = ${JSON.stringify(events)};
    window.calendar = new FullCalendar.Calendar(document.body.appendChild(document.createElement('div')), {
      initialView: 'multiMonthYear', dayMaxEvents: 2, firstDay: 1,
    });
    calendar.render()`);

  const hasEvents = `${textOf('body')}.includes('#')`;
  const year = await timeOf(page, 'calendar.addEventSource(events)', hasEvents);
  await timeOf(page, `calendar.changeView('dayGridMonth')`, hasEvents);
  const step = `const before = ${textOf('body')}; calendar.${monthDirection() === 'next' ? 'next' : 'prev'}()`;
  return { year, month: await timeOf(page, step, `${textOf('body')} !== before && ${hasEvents}`) };
}

/** Stays within this year, because no other has events. */
function monthDirection(): string {
  return new Date().getMonth() < 6 ? 'next' : 'previous';
}

export default async function (bench: Bench) {
  const modules = fetchRival('FullCalendar', 'fullcalendar@7.1.5', 'temporal-polyfill@1.0.9');
  const runs: Record<'us' | 'them', Record<string, number>>[] = [];
  for (let run = 0; run < bench.options.runs; run++) {
    const walk = async (visit: Visit) => ({
      us: await ours(visit),
      them: modules ? await yardstick(visit, modules) : {},
    });
    runs.push(await bench.visit(walk, { distant: false }));
  }
  const middle = (side: 'us' | 'them', name: string | number) =>
    runs.map((run) => run[side][name]).sort((a, b) => a - b)[runs.length >> 1];
  const sideBySide = (us: number, them: number) => ({
    'ours, ms': Math.round(us),
    ...(modules && { 'FullCalendar, ms': Math.round(them) }),
  });

  console.table({
    [`a year of ${COMPARED} events`]: sideBySide(middle('us', COMPARED), middle('them', 'year')),
    'a change of month among them': sideBySide(middle('us', 'month'), middle('them', 'month')),
  });
  const growth = COUNTS.map((count) => {
    const time = middle('us', count);
    return [
      `our year of ${count} events`,
      { ms: Math.round(time), 'µs an event': Math.round((time * 1000) / count) },
    ];
  });
  console.table(Object.fromEntries(growth));
}

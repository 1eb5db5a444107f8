// By how much each visit to a screen makes the heap grow. Even 40 kB is a lot:
// fifty visits leave 2 MB.
import type { Bench } from '../bench-frame/bench';
import { IDLE_PORTAL, type Visit } from '../bench-frame/visit';
import { AREAS, placesOf, titleOf, type Place } from '../crawl-frame/places';
import { settledSight, take } from '../crawl-frame/screen';

const VISITS = 20;

async function open(visit: Visit, { route, steps }: Place): Promise<void> {
  const { page } = visit;
  const settled = () => settledSight(page, () => 0);
  await visit.open('config', `${IDLE_PORTAL} app-config`);
  await visit.open(route, IDLE_PORTAL);
  await settled();
  for (const step of steps) {
    await take(page, step);
    await settled();
  }
  // A menu stays open when its screen is left.
  await page.keyboard.press('Escape');
}

/** By default the user is a manager, since a manager also has approvals and a team to show. */
export default async function (bench: Bench) {
  const { place: names = AREAS, login = 'manuel' } = bench.options;
  const table: Record<string, object> = {};
  for (const place of names.flatMap(placesOf)) {
    const growth = await bench.heapGrowth(VISITS, (visit) => open(visit, place), login);
    table[titleOf(place)] = { 'kB left by each visit': Math.round(growth / VISITS) };
  }
  console.table(table);
}

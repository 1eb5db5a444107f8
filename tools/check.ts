// Runs every check. --builds adds the four builds that ship, with end-to-end tests of each.
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { availableParallelism } from 'node:os';
import { requireChromium } from './chromium';

const withBuilds = process.argv.includes('--builds');
const builds = withBuilds ? 'demo app-oracle app-node web-oracle web-node' : 'demo';

/**
 * Lanes run side by side on a machine with at least four cores. Within a lane, a step runs only
 * when the one before it has passed.
 */
const lanes: Record<string, string>[] = [
  { build: `npm run -s build -- ${builds}`, journeys: 'npm run -s e2e' },
  { 'unit tests': 'npm run -s unit' },
  { types: 'npm run -s types', lint: 'npm run -s lint' },
];

const PROGRESS_MS = 30_000;

/**
 * Prints the progress from time to time, and the result. If the step fails, also prints its output,
 * without the passed tests.
 */
async function runStep(name: string, command: string): Promise<boolean> {
  const start = Date.now();
  const env = { ...process.env, NO_COLOR: '1', ...(withBuilds && { REAL_BUILDS: '1' }) };
  const child = spawn(command, { shell: true, env, stdio: ['ignore', 'pipe', 'pipe'] });
  let output = '';
  for (const stream of [child.stdout, child.stderr]) stream.on('data', (text) => (output += text));
  const seconds = () => `${Math.round((Date.now() - start) / 1000)} s`.padStart(6);
  const progress = setInterval(() => {
    const done = output.match(/^ *(✓|ok) .*/gm)?.length;
    console.log(`… ${name.padEnd(10)} ${seconds()}  ${done ? `${done} passed so far` : ''}`);
  }, PROGRESS_MS);
  const passed = (await once(child, 'close'))[0] === 0;
  clearInterval(progress);

  const count = output.match(/\d+ passed/g)?.at(-1) ?? '';
  if (passed) console.log(`✓ ${name.padEnd(10)} ${seconds()}  ${count}`);
  else console.log(`\n✗ ${name} (${command})\n${output.replace(/^ *(✓|ok) .*\n/gm, '')}`);
  return passed;
}

const failed: string[] = [];

async function runLane(lane: Record<string, string>): Promise<void> {
  for (const [name, command] of Object.entries(lane)) {
    if (!(await runStep(name, command))) return void failed.push(name);
  }
}

requireChromium();
console.log(`Checking: ${lanes.flatMap(Object.keys).join(', ')}. This takes a few minutes.`);
if (availableParallelism() >= 4) await Promise.all(lanes.map(runLane));
else for (const lane of lanes) await runLane(lane);

console.log(failed.length ? `\nFailed: ${failed.join(', ')}.` : '\nAll checks passed.');
process.exitCode = failed.length ? 1 : 0;

// Unit tests: node tools/test.mjs [src/core | src/core/x.spec.ts]… [--flag=value]…
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { relative } from 'node:path';
import { createInterface } from 'node:readline';
import { stripVTControlCharacters } from 'node:util';

const args = process.argv.slice(2);
// "./src/core" must become "src/core".
const paths = args.filter((arg) => !arg.startsWith('-')).map((path) => relative('', path));
const flags = args.filter((arg) => arg.startsWith('-'));
const part = `.angular/tsconfig.part.${process.pid}.json`;

// Angular compiles every spec that the tsconfig includes, even to run a single one. So write a
// tsconfig that includes only the requested ones.
if (paths.length) {
  const include = paths.map((p) =>
    statSync(p).isDirectory() ? `../${p}/**/*.spec.ts` : `../${p}`,
  );
  mkdirSync('.angular', { recursive: true });
  writeFileSync(
    part,
    JSON.stringify({ extends: '../tsconfig.spec.json', include: ['../src/**/*.d.ts', ...include] }),
  );
  flags.push(`--ts-config=${part}`, ...paths.map((p) => `--include=${p}`));
}
// Ctrl+C ends the watch mode; this process stays to tidy up.
process.on('SIGINT', () => {});
const run = spawn(process.execPath, ['node_modules/@angular/cli/bin/ng.js', 'test', ...flags], {
  stdio: ['inherit', 'pipe', 'inherit'],
  env: { ...(process.stdout.isTTY && { FORCE_COLOR: '1' }), ...process.env },
});
// The compiler lists the size of each file that it wrote, some hundreds, which buries what failed.
const isFileSize = (line) =>
  /^(Initial|Lazy) chunk files|^\S* +\|.*(\d [kM]?B|bytes) *(\||$)/.test(
    stripVTControlCharacters(line),
  );
createInterface({ input: run.stdout }).on('line', (line) => isFileSize(line) || console.log(line));
const [status] = await once(run, 'close');
rmSync(part, { force: true });
process.exit(status ?? 1);

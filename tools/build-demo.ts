import { spawnSync } from 'node:child_process';

/**
 * Builds dist/demo and `others`, unless the command line says --no-build. Prints the builder's
 * output only if it fails.
 */
export function buildDemo(...others: string[]): void {
  if (process.argv.includes('--no-build')) return;
  console.log('Building the client. This takes about a minute.');
  const build = spawnSync(process.execPath, ['tools/build.mjs', 'demo', ...others], {
    encoding: 'utf8',
  });
  if (build.status === 0) return;
  console.error(build.stdout, build.stderr);
  process.exit(1);
}

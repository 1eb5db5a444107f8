import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';

/**
 * Installs a library that the bench compares one of ours with, and returns its node_modules folder.
 * It isn't a dependency of the project: npm fetches it when first needed, and later runs reuse it.
 * Returns `undefined` if npm can't fetch it.
 */
export function fetchRival(name: string, ...packages: string[]): string | undefined {
  const folder = `.angular/rivals/${packages.join('+')}`;
  const modules = `${folder}/node_modules`;
  // npm writes this file last, so an interrupted install is repeated.
  if (existsSync(`${modules}/.package-lock.json`)) return modules;
  const options = `--prefix ${folder} --no-audit --no-fund --ignore-scripts --fetch-retries=0`;
  const install = spawnSync(`npm install ${options} ${packages.join(' ')}`, { shell: true });
  if (install.status === 0) return modules;
  console.log(`Left out: ${name}, which npm could not fetch.`);
  return undefined;
}

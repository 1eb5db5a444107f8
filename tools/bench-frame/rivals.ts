import { spawnSync } from 'node:child_process';
import { existsSync } from 'node:fs';

/**
 * The node_modules folder of a library that one of ours is measured beside. Only the bench runs it,
 * so npm fetches it at the first need; later runs find it again. Without a registry it is left out.
 */
export function fetchRival(name: string, ...packages: string[]): string | undefined {
  const folder = `.angular/rivals/${packages.join('+')}`;
  const modules = `${folder}/node_modules`;
  // npm writes this file last, so an install that was broken off is made again.
  if (existsSync(`${modules}/.package-lock.json`)) return modules;
  const options = `--prefix ${folder} --no-audit --no-fund --ignore-scripts --fetch-retries=0`;
  const install = spawnSync(`npm install ${options} ${packages.join(' ')}`, { shell: true });
  if (install.status === 0) return modules;
  console.log(`Left out: ${name}, which npm could not fetch.`);
  return undefined;
}

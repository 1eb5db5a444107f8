// Every check, in the order in which they fail fastest.
import { spawnSync } from 'node:child_process';

for (const command of ['types', 'lint', 'unit', 'build -- demo', 'e2e']) {
  const { status } = spawnSync(`npm run ${command}`, { stdio: 'inherit', shell: true });
  if (status !== 0) process.exit(status ?? 1);
}

import { readdirSync, statSync } from 'node:fs';

const POLL_MS = 500;

/**
 * Runs `work` after each edit below `folder`. It polls, because a file watcher loses track of files
 * that an editor replaces.
 */
export function whenEdited(folder, work) {
  let former = stateOf(folder);
  setInterval(() => {
    const state = stateOf(folder);
    if (state === former) return;
    former = state;
    work();
  }, POLL_MS);
}

function stateOf(folder) {
  const files = readdirSync(folder, { recursive: true, encoding: 'utf8' });
  const changedAt = (file) => statSync(`${folder}/${file}`, { throwIfNoEntry: false })?.mtimeMs;
  return files.map((file) => `${file} ${changedAt(file)}`).join('\n');
}

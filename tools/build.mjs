// node tools/build.mjs [name]… [--flag]… → dist/<name>
// Names: demo, development, app-oracle, app-node, web-oracle, web-node
import { spawn, spawnSync } from 'node:child_process';
import { readFileSync, writeFileSync } from 'node:fs';
import { joinFiles } from './join-files.mjs';
import { withPolicy } from './page-policy.mjs';
import { whenEdited } from './when-edited.mjs';

// Makes Angular's builder merge the many small files of the first load, which compress worse.
process.env['NG_BUILD_OPTIMIZE_CHUNKS'] ??= '1';

function run(...args) {
  const { status } = spawnSync(process.execPath, args, { stdio: 'inherit' });
  if (status !== 0) process.exit(status ?? 1);
}

// Angular's builder can't write a stylesheet into a folder, so the themes are built before it.
const themes = [
  'node_modules/sass/sass.js',
  '--load-path=node_modules',
  '--style=compressed',
  '--no-source-map',
  'src/assets/themes:public/assets/themes',
];
run(...themes);

const flags = process.argv.slice(2).filter((arg) => arg.startsWith('-'));
const names = process.argv.slice(2).filter((arg) => !arg.startsWith('-'));

/** The development build is the demo with a few options changed. */
const buildArguments = (name) => [
  'node_modules/@angular/cli/bin/ng.js',
  'build',
  `--configuration=${name === 'development' ? 'demo,development' : name}`,
  ...flags,
];

if (flags.includes('--watch')) {
  const builder = spawn(process.execPath, buildArguments(names[0] ?? 'development'), {
    stdio: 'inherit',
  });
  builder.on('exit', (code) => process.exit(code ?? 1));
  process.on('exit', () => builder.kill());
  process.on('SIGTERM', () => process.exit());
  // Angular's builder watches public/, where this writes the themes, and builds again.
  whenEdited('src/assets/themes', () => spawnSync(process.execPath, themes, { stdio: 'inherit' }));
} else {
  for (const name of names.length ? names : ['app-oracle', 'web-oracle']) {
    run(...buildArguments(name));
    if (name === 'development') continue;
    await joinFiles(`dist/${name}`, `dist/maps/${name}`);
    if (!name.startsWith('app-')) continue;
    const page = `dist/${name}/index.html`;
    writeFileSync(page, withPolicy(readFileSync(page, 'utf8')));
  }
}

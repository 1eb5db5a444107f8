// node tools/build.mjs [demo | app-oracle | app-node | web-oracle | web-node]… → dist/<name>
import { spawnSync } from 'node:child_process';
import { readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { minifySync } from 'rolldown/experimental';

// Without it the first load comes in some twenty small files, which also compress worse.
process.env['NG_BUILD_OPTIMIZE_CHUNKS'] ??= '1';

function run(...args) {
  const { status } = spawnSync(process.execPath, args, { stdio: 'inherit' });
  if (status !== 0) process.exit(status ?? 1);
}

/** Joining those files leaves names such as `e$12`. Naming all anew takes 5 kB off the first load. */
function shortenNames(folder) {
  for (const name of readdirSync(folder).filter((file) => file.endsWith('.js'))) {
    const path = `${folder}/${name}`;
    const options = { module: true, compress: false };
    const { code, errors } = minifySync(name, readFileSync(path, 'utf8'), options);
    if (errors.length) throw new Error(`${path}: ${errors[0].message}`);
    writeFileSync(path, code);
  }
}

// Angular's builder can't write a stylesheet into a folder, so the themes are built before it.
run(
  'node_modules/sass/sass.js',
  '--load-path=node_modules',
  '--style=compressed',
  '--no-source-map',
  'src/assets/themes:public/assets/themes',
);

const names = process.argv.slice(2);
for (const name of names.length ? names : ['app-oracle', 'web-oracle']) {
  run('node_modules/@angular/cli/bin/ng.js', 'build', `--configuration=${name}`);
  shortenNames(`dist/${name}`);
}

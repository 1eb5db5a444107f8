import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { sep } from 'node:path';
import { appViewConfig } from '../src/shell/view-files';
import { expect, test } from './support/journey';

const hasTwins = (path: string) =>
  [path, path.replace('/pt/', '/en/')].every((file) => existsSync(`dist/demo/${file}`));

test('each view that a screen names is registered once, and ships in both languages', () => {
  const paths = new Map(appViewConfig.map(({ viewName, path }) => [viewName, path]));
  expect(paths.size).toBe(appViewConfig.length);

  const named = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.ts') && !/\.spec\.ts$|app-view-config/.test(file))
    // The sample area registers its own views.
    .filter((file) => !file.split(sep).includes('sample'))
    .flatMap(
      (file) => readFileSync(`src/${file}`, 'utf8').match(/(?<=')(Fenwa|Ui[A-Z])\w+(?=')/g) ?? [],
    );

  expect(named).not.toEqual([]);
  expect(['Tarvelo', ...named].filter((id) => !hasTwins(paths.get(id) ?? 'unregistered'))).toEqual(
    [],
  );
});

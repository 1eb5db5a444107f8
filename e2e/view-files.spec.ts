import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { sep } from 'node:path';
import { appViewConfig } from '../src/shell/view-files';
import { BUILD, expect, test } from './support/journey';

const hasTwins = (path: string) =>
  [path, path.replace('/pt/', '/en/')].every((file) => existsSync(`dist/${BUILD}/${file}`));

test('each view that a screen names is registered once, and ships in both languages', () => {
  const paths = new Map(appViewConfig.map(({ viewName, path }) => [viewName, path]));
  expect(paths.size).toBe(appViewConfig.length);

  const named = readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.ts') && !file.endsWith('.spec.ts'))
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

const foundIn = (file: string, pattern: RegExp) =>
  [...readFileSync(`src/${file}`, 'utf8').matchAll(pattern)].map(([, ...found]) => found);

test('each menu entry, and each screen that is fetched ahead, has a route', () => {
  const client = 'environments/describe-client.ts';
  const files = Object.fromEntries(
    foundIn(client, /(\w+Module): \(\) =>\s+import\('@(.+?)'/g),
  ) as Record<string, string>;
  const served = foundIn('shell/app.routes.ts', /(\w+): '(\w+Module)'/g).flatMap(
    ([area, module]) => [
      area,
      ...foundIn(`${files[module]}.ts`, /path: '(\w+)'/g).map(([path]) => `${area}/${path}`),
    ],
  );
  const opened = [
    ...foundIn(client, /'(\w+\/\w+)': \(\) =>/g),
    ...foundIn('app/viewconfigs/pt/menu-mobile.viewconfig.json', /"route": "(.+?)"/g),
    ...foundIn('app/viewconfigs/en/menu-mobile.viewconfig.json', /"route": "(.+?)"/g),
  ].flat();

  expect(opened).toContain('Colaborador/Pessoal');
  expect(opened.filter((address) => !served.includes(address))).toEqual([]);
});

const TEXTS = /\.(label|helpText|errorMessage)$/;

function readJson(path: string) {
  try {
    return JSON.parse(readFileSync(path, 'utf8'));
  } catch (failure) {
    throw new Error(`${path} is no JSON`, { cause: failure });
  }
}

/**
 * Each value with its path, such as "edit.nome.required". Labels, help texts and error messages are
 * listed as "a text", because they differ between the languages.
 */
function settingsOf(value: unknown, path = ''): [string, unknown][] {
  if (typeof value !== 'object' || !value) return [[path, TEXTS.test(path) ? 'a text' : value]];
  const entries = Object.entries(value);
  if (!entries.length) return [[path, 'empty']];
  return entries.flatMap(([key, inner]) => settingsOf(inner, path ? `${path}.${key}` : key));
}

function differencesOf(file: string): string[] {
  const [pt, en] = [file, file.replace('/pt/', '/en/')].map(
    (twin) => new Map(settingsOf(readJson(twin))),
  );
  return [...new Set([...pt.keys(), ...en.keys()])]
    .filter((path) => pt.get(path) !== en.get(path))
    .map((path) => `${file.replace(/^(src|public)\//, '')} ${path}`);
}

/**
 * The intended differences, as patterns. The files in meant-differences/ contain: Portuguese file →
 * paths → why they differ. Spaces separate several paths, and "*" stands for anything.
 */
function meantDifferences(): RegExp[] {
  return readdirSync('e2e/meant-differences')
    .flatMap((area) => Object.entries<object>(readJson(`e2e/meant-differences/${area}`)))
    .flatMap(([file, reasons]) =>
      Object.keys(reasons).flatMap((paths) => paths.split(' ').map((path) => `${file} ${path}`)),
    )
    .map((line) => line.replace(/[^\w *]/g, '\\$&').replaceAll('*', '.*'))
    .map((pattern) => new RegExp(`^${pattern}$`));
}

test('each Portuguese file has the keys and rules of its English twin, apart from the listed differences', () => {
  const files = ['src', 'public']
    .flatMap((root) =>
      readdirSync(root, { recursive: true, encoding: 'utf8' }).map((file) => `${root}/${file}`),
    )
    .map((file) => file.replaceAll(sep, '/'))
    .filter((file) => /\/(pt|en)\/.*\.json$/.test(file));
  const differences = [...new Set(files.map((file) => file.replace('/en/', '/pt/')))].flatMap(
    differencesOf,
  );
  const meant = meantDifferences();

  expect(files).not.toEqual([]);
  expect(differences.filter((line) => !meant.some((one) => one.test(line)))).toEqual([]);
  expect(
    meant.filter((one) => !differences.some((line) => one.test(line))),
    'listed as meant, but no longer different',
  ).toEqual([]);
});

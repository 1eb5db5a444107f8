// Angular's builder splits the code into some 300 files. A browser learns what a file imports only
// after loading it, so it loads many of them one after the other. This script joins them into far
// fewer, and makes each `import()` request all the files that it needs at once.
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, resolve } from 'node:path';
import { rolldown } from 'rolldown';
import { compileString } from 'sass';

/** The first screen's files. Most users have them by the time they open another screen. */
const FIRST_SCREEN = ['portal', 'colaborador-module', 'pessoal-mobile'];
/** Loading one more file counts as much as this many bytes of unneeded code, before compression. */
const BYTES_PER_FILE = 25_000;
/** How many times more often users open a screen of the menu than another page or a dialog. */
const MENU_WEIGHT = 3;

/** Joins the code files in `folder`. Moves source maps to `maps`: no server may give them out. */
export async function joinFiles(folder, maps) {
  const files = readdirSync(folder).filter((file) => /\.js(\.map)?$/.test(file));
  const hasMaps = files.some((file) => file.endsWith('.map'));
  const main = files.find((file) => file.startsWith('main-'));
  const input = resolve(folder, main);
  const bundle = await rolldown({
    input,
    preserveEntrySignatures: 'allow-extension',
    plugins: [{ name: 'join-files', load: loadWithMap, renderChunk: improve }],
    checks: { pluginTimings: false },
  });
  let groups;
  const groupOf = (id, graph) => {
    groups ??= planGroups(input, (file) => graph.getModuleInfo(file));
    return groups.get(id)?.toString();
  };
  const { output } = await bundle.generate({
    minify: { compress: false },
    sourcemap: hasMaps && 'hidden',
    entryFileNames: 'main-[hash].js',
    // The first load names most of them, so it's smaller with a short hash.
    chunkFileNames: 'chunk-[hash:7].js',
    codeSplitting: { includeDependenciesRecursively: false, groups: [{ name: groupOf }] },
  });
  await bundle.close();

  for (const file of files) rmSync(`${folder}/${file}`);
  rmSync(maps, { recursive: true, force: true });
  if (hasMaps) mkdirSync(maps, { recursive: true });
  for (const { fileName, code, source } of output) {
    writeFileSync(`${fileName.endsWith('.map') ? maps : folder}/${fileName}`, code ?? source);
  }
  const page = readFileSync(`${folder}/index.html`, 'utf8');
  writeFileSync(`${folder}/index.html`, page.replace(main, output[0].fileName));
}

/** A file that only re-exports others has no source map. */
function loadWithMap(file) {
  const map = `${file}.map`;
  return { code: readFileSync(file, 'utf8'), map: existsSync(map) && readFileSync(map, 'utf8') };
}

/** Improves the code of a joined file. Each line keeps its number, so the source map still fits. */
function improve(written, chunk, _, { chunks }) {
  const code = fetchTogether(written, chunks);
  if (chunk.isEntry && code === written) {
    throw new Error('No import() found in the joined code: its quotes may have changed.');
  }
  return { code: packStyles(code), map: null };
}

/**
 * Makes each `import()` also request the files that the imported one needs. The browser would
 * otherwise find out about them only after loading that one.
 */
function fetchTogether(code, chunks) {
  const main = Object.keys(chunks).find((name) => chunks[name].isEntry);
  const importsOf = (name) => chunks[name].imports;
  return code.replace(/\bimport\("\.\/([^"]+\.js)"\)/g, (alone, file) => {
    const needed = collectReachable([file], importsOf, new Set([main]));
    needed.delete(main);
    if (needed.size < 2) return alone;
    const imports = [...needed].map((name) => `import("./${name}")`);
    return `Promise.all([${imports}]).then((e) => e[0])`;
  });
}

/** Minifies Angular Material's styles: they come unminified, and are a tenth of the first load. */
function packStyles(code) {
  const written = /(?<=\bstyles: \[(?:`[^`]*`, )*)`([^`\\$]*\n[^`\\$]*)`/g;
  const pack = (css) =>
    compileString(css, { syntax: 'css', style: 'compressed', charset: false }).css;
  return code.replace(written, (_, css) => `\`${pack(css)}\`${css.replace(/[^\n]/g, '')}`);
}

/** Adds `from`, and all that `next` leads to from there, to `found`. Returns `found`. */
function collectReachable(from, next, found = new Set()) {
  for (const item of from) {
    if (!found.has(item)) collectReachable(next(item), next, found.add(item));
  }
  return found;
}

/**
 * Assigns each file to a group. The files of a group are joined into one. A group is a number with
 * a bit for each visit (see `listVisits`) that loads its files. Two groups are merged where having
 * fewer files outweighs the unneeded code: the visits of either group then load both.
 *
 * A visit that loads a file also loads its imports, so groups never import each other in a circle.
 */
function planGroups(main, getModuleInfo) {
  const importsOf = (id) => getModuleInfo(id).importedIds.filter((file) => file !== main);
  const openedBy = (id) => getModuleInfo(id).dynamicallyImportedIds;
  const [, ...files] = collectReachable([main], (id) => [...importsOf(id), ...openedBy(id)]);
  const sizes = new Map(files.map((file) => [file, getModuleInfo(file).code.length]));
  const needs = new Map(files.map((file) => [file, collectReachable([file], importsOf)]));

  let plan = new Map(files.map((file) => [file, 0n]));
  const bring = (file, visits, target) => {
    for (const needed of needs.get(file)) target.set(needed, target.get(needed) | visits);
  };
  const visits = listVisits([main, ...files], openedBy);
  for (const [index, opened] of visits.entries()) {
    for (const file of opened) bring(file, 1n << BigInt(index), plan);
  }
  // Every visit counts as loading the first screen's files, because most users begin there.
  for (const name of FIRST_SCREEN) {
    const file = files.find((id) => basename(id).startsWith(`${name}-`));
    if (!file) throw new Error(`The build has no file "${name}" any more.`);
    bring(file, (1n << BigInt(visits.length)) - 1n, plan);
  }

  function join(a, b) {
    const joined = new Map(plan);
    for (const [file, group] of plan) if (group === a || group === b) bring(file, a | b, joined);
    return joined;
  }

  /** What all visits together load, in bytes of code, with `BYTES_PER_FILE` added for each file. */
  function costOf(groupOf) {
    const groupSizes = new Map();
    for (const [file, group] of groupOf) {
      groupSizes.set(group, (groupSizes.get(group) ?? BYTES_PER_FILE) + sizes.get(file));
    }
    return [...groupSizes].reduce((sum, [group, size]) => sum + countBits(group) * size, 0);
  }

  let cost = costOf(plan);
  for (let former; former !== plan;) {
    former = plan;
    for (const group of new Set(former.values())) {
      for (const other of new Set(plan.values())) {
        if (!(group & other)) continue;
        const joined = join(group, other);
        const joinedCost = costOf(joined);
        if (joinedCost < cost) [plan, cost] = [joined, joinedCost];
      }
    }
  }
  return plan;
}

const countBits = (number) => number.toString(2).replaceAll('0', '').length;

/**
 * Lists the visits. A visit is what a user opens at a time, as a list of files: a screen of the
 * menu and its area, or another page or dialog.
 */
function listVisits(files, openedBy) {
  const onMenu = openedBy(files[0]);
  return [...new Set(files.flatMap(openedBy))].flatMap((file) => {
    if (!onMenu.includes(file)) return [[file]];
    const areas = onMenu.filter((area) => openedBy(area).includes(file));
    return Array(MENU_WEIGHT).fill([file, ...areas]);
  });
}

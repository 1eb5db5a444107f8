// Angular's builder cuts the code into some 300 files, each naming the next ones, which a browser
// fetches as a chain. This joins them into few, and has each import ask for all that it needs.
import { existsSync, mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, resolve } from 'node:path';
import { rolldown } from 'rolldown';
import { compileString } from 'sass';

/** The files that everyone has by the time they open a second screen. */
const FIRST_SCREEN = ['portal', 'colaborador-module', 'pessoal-mobile'];
/** How much code a visit may fetch for nothing to be spared one file, before compression. */
const BYTES_PER_FILE = 25_000;
/** How often a screen of the menu is opened for each time that another page or a dialog is. */
const MENU_WEIGHT = 3;

/** Moves the source maps, where there are any, to `maps`: a server must not give them out. */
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
    chunkFileNames: 'chunk-[hash].js',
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

/** A file that merely hands on others has no map. */
function loadWithMap(file) {
  const map = `${file}.map`;
  return { code: readFileSync(file, 'utf8'), map: existsSync(map) && readFileSync(map, 'utf8') };
}

/** Each line stays where it is, so the source map still fits. */
function improve(written, chunk, _, { chunks }) {
  const code = fetchTogether(written, chunks);
  if (chunk.isEntry && code === written) {
    throw new Error('No import() found in the joined code: its quotes may have changed.');
  }
  return { code: packStyles(code), map: null };
}

/** Adds to each `import()` those files that the browser would otherwise find only once it has the first. */
function fetchTogether(code, chunks) {
  const main = Object.keys(chunks).find((name) => chunks[name].isEntry);
  const importsOf = (name) => chunks[name].imports;
  return code.replace(/\bimport\("\.\/([^"]+\.js)"\)/g, (alone, file) => {
    const needed = reach([file], importsOf, new Set([main]));
    needed.delete(main);
    if (needed.size < 2) return alone;
    const imports = [...needed].map((name) => `import("./${name}")`);
    return `Promise.all([${imports}]).then((e) => e[0])`;
  });
}

/** Material's styles come as they were written, and are a tenth of the first load. */
function packStyles(code) {
  const written = /(?<=\bstyles: \[)`([^`\\$]*\n[^`\\$]*)`/g;
  const pack = (css) =>
    compileString(css, { syntax: 'css', style: 'compressed', charset: false }).css;
  return code.replace(written, (_, css) => `\`${pack(css)}\`${css.replace(/[^\n]/g, '')}`);
}

/** These and all that they lead to, in order. What is in `found` already leads nowhere. */
function reach(from, next, found = new Set()) {
  for (const item of from) {
    if (!found.has(item)) reach(next(item), next, found.add(item));
  }
  return found;
}

/**
 * Gives the group of each file: the visits that it comes with, a bit for each. Two groups are joined
 * by having both come with the visits of either, wherever the files that this spares outweigh the
 * code that it has fetched for nothing.
 *
 * What a file imports comes with all visits of that file, so groups never import in a circle.
 */
function planGroups(main, getModuleInfo) {
  const importsOf = (id) => getModuleInfo(id).importedIds.filter((file) => file !== main);
  const openedBy = (id) => getModuleInfo(id).dynamicallyImportedIds;
  const [, ...files] = reach([main], (id) => [...importsOf(id), ...openedBy(id)]);
  const sizes = new Map(files.map((file) => [file, getModuleInfo(file).code.length]));
  const needs = new Map(files.map((file) => [file, reach([file], importsOf)]));

  let plan = new Map(files.map((file) => [file, 0n]));
  const bring = (file, visits, target) => {
    for (const needed of needs.get(file)) target.set(needed, target.get(needed) | visits);
  };
  const visits = listVisits([main, ...files], openedBy);
  for (const [index, opened] of visits.entries()) {
    for (const file of opened) bring(file, 1n << BigInt(index), plan);
  }
  // Whoever opens anything else has been on the first screen.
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

  /** What all visits together fetch. */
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

/** The files that open at a time: a screen of the menu with its area, or another page or dialog. */
function listVisits(files, openedBy) {
  const onMenu = openedBy(files[0]);
  return [...new Set(files.flatMap(openedBy))].flatMap((file) => {
    if (!onMenu.includes(file)) return [[file]];
    const areas = onMenu.filter((area) => openedBy(area).includes(file));
    return Array(MENU_WEIGHT).fill([file, ...areas]);
  });
}

// Angular's builder cuts the code into some 300 files, each naming the next ones, which a browser
// fetches as a chain. This joins them into few, and has each import ask for all that it needs.
import { readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { basename, resolve } from 'node:path';
import { rolldown } from 'rolldown';

/** The files that everyone has by the time they open a second screen. */
const FIRST_SCREEN = ['portal', 'colaborador-module', 'pessoal-mobile'];
/** How much code a visit may fetch for nothing to be spared one file, before compression. */
const BYTES_PER_FILE = 20_000;

export async function joinFiles(folder) {
  const files = readdirSync(folder).filter((file) => /\.js(\.map)?$/.test(file));
  // A source map would no longer fit the code.
  if (files.some((file) => file.endsWith('.map'))) return;

  const main = files.find((file) => file.startsWith('main-'));
  const input = resolve(folder, main);
  const bundle = await rolldown({ input, preserveEntrySignatures: 'allow-extension' });
  let groups;
  const groupOf = (id, graph) => {
    groups ??= planGroups(readGraph(input, (file) => graph.getModuleInfo(file)));
    return groups.get(id);
  };
  const { output } = await bundle.generate({
    minify: { compress: false },
    entryFileNames: 'main-[hash].js',
    chunkFileNames: 'chunk-[hash].js',
    codeSplitting: { includeDependenciesRecursively: false, groups: [{ name: groupOf }] },
  });
  await bundle.close();

  for (const file of files) rmSync(`${folder}/${file}`);
  for (const { fileName, code } of output) {
    writeFileSync(`${folder}/${fileName}`, fetchTogether(code, output));
  }
  const page = readFileSync(`${folder}/index.html`, 'utf8');
  writeFileSync(`${folder}/index.html`, page.replace(main, output[0].fileName));
}

/** Adds to each `import()` those files that the browser would otherwise find only once it has the first. */
function fetchTogether(code, output) {
  const main = output[0].fileName;
  const importsOf = (name) => output.find(({ fileName }) => fileName === name).imports;
  return code.replace(/\bimport\(`\.\/([\w-]+\.js)`\)/g, (alone, file) => {
    const needed = reach([file], importsOf, new Set([main]));
    needed.delete(main);
    if (needed.size < 2) return alone;
    const imports = [...needed].map((name) => `import(\`./${name}\`)`);
    return `Promise.all([${imports}]).then(e=>e[0])`;
  });
}

/** All that these lead to, in order, and they themselves. What is in `found` already leads nowhere. */
function reach(from, next, found = new Set()) {
  for (const item of from) {
    if (!found.has(item)) reach(next(item), next, found.add(item));
  }
  return found;
}

/** The main file comes first. */
function readGraph(main, getModuleInfo) {
  const lazyImports = (id) => getModuleInfo(id).importedIds.filter((file) => file !== main);
  const opened = (id) => getModuleInfo(id).dynamicallyImportedIds;
  const files = reach([main], (id) => [...lazyImports(id), ...opened(id)]);
  return {
    main,
    files: [...files].filter((file) => file !== main),
    sizeOf: (id) => getModuleInfo(id).code.length,
    lazyImports,
    opened,
  };
}

/** What a user fetches at a time: the first screen, then one screen with its area, or one dialog. */
function listVisits({ main, files, lazyImports, opened }) {
  const first = FIRST_SCREEN.map((name) => {
    const file = files.find((id) => basename(id).startsWith(`${name}-`));
    if (!file) throw new Error(`The build has no file "${name}" any more.`);
    return file;
  });
  const firstFiles = reach(first, lazyImports);
  const often = opened(main);
  const others = new Set([main, ...files].flatMap(opened));
  for (const file of first) others.delete(file);
  return [
    { files: firstFiles, weight: 10 },
    ...[...others].map((file) => {
      const areas = often.filter((area) => often.includes(file) && opened(area).includes(file));
      const needed = [...reach([file, ...areas], lazyImports)];
      return {
        files: new Set(needed.filter((id) => !firstFiles.has(id))),
        weight: often.includes(file) ? 3 : 1,
      };
    }),
  ];
}

/**
 * Joins the two groups of files whose joining spares all visits together most, until none does any
 * more. Gives the name of each file's group.
 */
function planGroups(graph) {
  const visits = listVisits(graph);
  const [first] = visits;
  const groupOf = new Map(
    graph.files.map((file) => {
      const size = graph.sizeOf(file);
      return [file, { files: [file], size, visits: visits.filter((one) => one.files.has(file)) }];
    }),
  );
  for (const [file, group] of groupOf) {
    group.visits = new Set(group.visits);
    group.imports = new Set(graph.lazyImports(file).map((id) => groupOf.get(id)));
  }
  const groups = new Set(groupOf.values());
  const importsOf = (group) => group.imports;

  /** Then joining the two would make two files that need each other first. */
  const leadsAround = (a, b) =>
    reach(
      [...a.imports].filter((one) => one !== b),
      importsOf,
    ).has(b);

  function gainOf(a, b) {
    let gain = 0;
    for (const visit of a.visits) {
      gain += visit.weight * (b.visits.has(visit) ? BYTES_PER_FILE : -b.size);
    }
    for (const visit of b.visits) if (!a.visits.has(visit)) gain -= visit.weight * a.size;
    if (gain <= 0) return gain;
    // Whoever fetches one for the other's sake also fetches what that imports.
    const together = new Set([...a.visits, ...b.visits]);
    for (const below of reach([...a.imports, ...b.imports], importsOf)) {
      if (below === a || below === b || below.visits.has(first)) continue;
      for (const visit of together) {
        if (!below.visits.has(visit)) gain -= visit.weight * (below.size + BYTES_PER_FILE);
      }
    }
    return gain;
  }

  function findBest() {
    let best = { gain: 0 };
    const list = [...groups];
    for (const [index, a] of list.entries()) {
      for (const b of list.slice(0, index)) {
        const gain = gainOf(a, b);
        if (gain > best.gain && !leadsAround(a, b) && !leadsAround(b, a)) best = { gain, a, b };
      }
    }
    return best;
  }

  for (let { a, b } = findBest(); a; { a, b } = findBest()) {
    a.files.push(...b.files);
    a.size += b.size;
    for (const visit of b.visits) a.visits.add(visit);
    for (const one of b.imports) a.imports.add(one);
    groups.delete(b);
    for (const group of groups) if (group.imports.delete(b)) group.imports.add(a);
    a.imports.delete(a);
    for (const below of reach(a.imports, importsOf)) {
      for (const visit of a.visits) below.visits.add(visit);
    }
  }
  return new Map([...groups].flatMap(({ files }, name) => files.map((file) => [file, `${name}`])));
}

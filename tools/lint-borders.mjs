// An ESLint rule that says which folder may import from which. It looks at the file that an import
// leads to, so the same rule holds for relative paths, aliases and `import()`.
import { existsSync, readFileSync } from 'node:fs';
import { posix, relative, resolve, sep } from 'node:path';

/** Each folder may import only from those before it. */
const LAYERS = ['device', 'core', 'framework', 'shell', 'app', 'environments', 'testing'];
const ROOMS = [
  'values',
  'lookups',
  'dates',
  'pipes',
  'view-config',
  'frame',
  'errors',
  'screens',
  'files',
  'fields',
  'records',
  'charts',
  'calendar',
  'grid',
  'editor',
  'consents',
];

/** By area: the components of other areas that it may show. */
const BORROWED = {
  workflow: /-card(-mobile)?$|\/(day-markings|travel-detail)$/,
  // The samples also show components that no menu entry leads to.
  sample: /./,
};

const SRC = resolve(import.meta.dirname, '../src');

/** Why `from` may not import `to`, if so. Both are paths below src/. `to` has no extension. */
function objection(from, to) {
  const [layer, folder] = from.split('/');
  const [toLayer, toFolder] = to.split('/');
  if (layer !== toLayer) return backUp(LAYERS, layer, toLayer);
  if (folder === toFolder) return undefined;
  if (layer === 'framework') return backUp(ROOMS, folder, toFolder);
  if (layer === 'app' && holdsScreens(to) && !BORROWED[folder]?.test(to)) {
    return `An area may use the services and record types of ${toFolder}, but not its screens.`;
  }
  return undefined;
}

function backUp(order, from, to) {
  const unknown = [from, to].find((name) => !order.includes(name));
  if (unknown) return `Give ${unknown} its place in tools/lint-borders.mjs.`;
  const before = order.slice(0, order.indexOf(from));
  if (before.includes(to)) return undefined;
  return `${from} may not import from ${to}, only from: ${before.join(', ') || 'itself'}.`;
}

function holdsScreens(path) {
  const file = `${SRC}/${path}.ts`;
  return existsSync(file) && /@Component\(|loadComponent|loadChildren/.test(readFileSync(file));
}

function target(from, address) {
  if (address.startsWith('.')) return posix.join(posix.dirname(from), address);
  const isAlias = LAYERS.some((layer) => address.startsWith(`@${layer}/`));
  return isAlias ? posix.normalize(address.slice(1)) : undefined;
}

export const borders = {
  meta: { type: 'problem', schema: [] },
  create(context) {
    const from = relative(SRC, context.filename).replaceAll(sep, '/');

    function check({ source }) {
      const to = typeof source?.value === 'string' && target(from, source.value);
      // main.ts may import from all layers, and package.json is in none.
      if (!to || !from.includes('/') || to.startsWith('..')) return;
      const message = objection(from, to);
      if (message) context.report({ node: source, message });
    }

    return {
      ImportDeclaration: check,
      ImportExpression: check,
      ExportAllDeclaration: check,
      ExportNamedDeclaration: check,
    };
  },
};

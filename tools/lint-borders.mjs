// Who may import whom. It looks at the file that an import leads to, so that a relative path, an
// alias and an `import()` are all held to the same line.
import { existsSync, readFileSync } from 'node:fs';
import { posix, relative, resolve, sep } from 'node:path';

/** Each imports only from those before it. */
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

/** The screens of other areas that an area may place. */
const BORROWED = {
  workflow: /-card(-mobile)?$|\/(day-markings|travel-detail)$/,
  // The demo shows what no menu opens.
  sample: /./,
};

const SRC = resolve(import.meta.dirname, '../src');

/** Both ends are paths below src/, without their ending. */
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
      // main.ts stands above all layers, and package.json outside them.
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

// Finds methods, functions and classes that nothing in src/ uses, apart from tests. It compares
// only their names, so it misses some.
import { readdirSync, readFileSync } from 'node:fs';
import { resolve } from 'node:path';
import ts from 'typescript';

/**
 * What a class or file contains below this line is called only by organisations' own screens. Those
 * aren't in this repository.
 */
const PUBLIC_API_LINE = "// Public API: organisations' own screens use these.";
/** Methods that only a library calls. Add new ones here, unless they can be marked `override`. */
const CALLED_BY_LIBRARIES = /^(ng[A-Z]\w+|writeValue|registerOn\w+|setDisabledState|validate)$/;

const SRC = resolve(import.meta.dirname, '../src');
const declared = [];
const used = new Set();

/**
 * Collects which names are declared and which are used. `around` has the names of the declarations
 * that contain the node: a function that only calls itself counts as unused.
 */
function look(node, around = [], isBelow = false) {
  if (ts.isImportDeclaration(node)) return;
  isBelow ||= isForHosts(node);
  if ((isOperation(node) || isExport(node)) && node.name?.text) {
    around = [...around, node.name.text];
    // An override is called by its base class, which may be in a library.
    if (!isBelow && !has(node, ts.ModifierFlags.Override)) declared.push(node.name);
  }
  if (node.text && !ts.isSourceFile(node)) addWords(node.text, around);
  ts.forEachChild(node, (child) => look(child, around, isBelow));
}

/** Marks the words of a text as used: templates and the floating button name methods in strings. */
function addWords(text, except = []) {
  for (const word of text.match(/#?[\w$]+/g) ?? []) if (!except.includes(word)) used.add(word);
}

function isForHosts(node) {
  const { parent } = node;
  if (!parent || !(ts.isSourceFile(parent) || ts.isClassLike(parent))) return false;
  const before = node.getSourceFile().text.slice(parent.pos, node.getStart());
  return before.includes(`\n${ts.isClassLike(parent) ? '  ' : ''}${PUBLIC_API_LINE}\n`);
}

function isOperation(node) {
  return (ts.isMethodDeclaration(node) || ts.isAccessor(node)) && ts.isClassLike(node.parent);
}

function isExport(node) {
  const isKind = ts.isClassDeclaration(node) || ts.isFunctionDeclaration(node);
  return isKind && has(node, ts.ModifierFlags.Export);
}

function has(node, flag) {
  return (ts.getCombinedModifierFlags(node) & flag) !== 0;
}

for (const file of readdirSync(SRC, { recursive: true, encoding: 'utf8' })) {
  if (!/\.(ts|html)$/.test(file) || /\.spec\.ts$|^testing\b/.test(file)) continue;
  const text = readFileSync(`${SRC}/${file}`, 'utf8');
  if (file.endsWith('.html')) addWords(text);
  else look(ts.createSourceFile(`src/${file}`, text, ts.ScriptTarget.Latest, true));
}

const idle = declared.filter(({ text }) => !used.has(text) && !CALLED_BY_LIBRARIES.test(text));
for (const name of idle) {
  const source = name.getSourceFile();
  const { line } = source.getLineAndCharacterOfPosition(name.getStart());
  console.error(`${source.fileName}:${line + 1}  ${name.text}`);
}
if (idle.length) {
  console.error(`
Nothing in this repository calls these. Delete what is new. Organisations' own screens may call what
has just lost its last caller: move that below this line, at the end of its class or file:
${PUBLIC_API_LINE}`);
  process.exitCode = 1;
}

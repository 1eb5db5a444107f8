/** Mind the names that cross: the symbol "!=" is "not in", and the id "!=" has the symbol "!". */
export interface DatatableOperator {
  /** What the server is sent. */
  id: string;
  /** The pattern around a value, which stands as X; empty for none. */
  case: string;
  /** The symbol. */
  name: string;
  /** The code in a saved filter set. */
  old: string;
  display: string;
}

const TABLE = [
  ['=', '', '==', 'eq', 'igual', 'equals'],
  ['>', '', '>', 'gt', 'maior que', 'greater than'],
  ['<', '', '<', 'lt', 'menor que', 'less than'],
  ['>=', '', '>=', 'ge', 'maior ou igual', 'greater or equal'],
  ['<=', '', '<=', 'le', 'menor ou igual', 'less or equal'],
  ['!=', '', '!', 'ne', 'diferente', 'differs from'],
  ['in', '', '=', 'in', 'contido em', 'is one of'],
  ['not in', '', '!=', 'ni', 'não está contido em', 'is none of'],
  ['like', '%X%', '~', 'cn', 'contém', 'contains'],
  ['like', 'X%', '^', 'bw', 'começa com', 'starts with'],
  ['like', '%X', '|', 'ew', 'termina com', 'ends with'],
  ['not like', '%X%', '!~', 'nc', 'não contém', 'does not contain'],
  ['not like', 'X%', '!^', 'bn', 'não começa com', 'does not start with'],
  ['not like', '%X', '!@', 'en', 'não termina com', 'does not end with'],
] as const;

export function operatorTable(language: 'pt' | 'en' = 'pt'): DatatableOperator[] {
  return TABLE.map(([id, pattern, name, old, pt, en]) => ({
    id,
    case: pattern,
    name,
    old,
    display: `${name} ${{ pt, en }[language]}`,
  }));
}

export function withPattern(text: string, op: DatatableOperator): string {
  // A function, since "$" in a replacement text is special.
  return text && op.case ? op.case.replace('X', () => text) : text;
}

/** Takes off the operator's own "%" and leaves those that were typed. */
export function withoutPattern(text: string, op: DatatableOperator): string {
  const rest = op.case.startsWith('%') ? text.replace(/^%/, '') : text;
  return op.case.endsWith('%') ? rest.replace(/%$/, '') : rest;
}

/** Beware: the symbol (`name`) "!=" means "not in", while the `id` "!=" has the symbol "!". */
export interface DatatableOperator {
  /** The operator in requests. */
  id: string;
  /** With "%X%", the value "ab" is sent as "%ab%". With "", it's sent unchanged. */
  case: string;
  /** The symbol that the user sees. */
  name: string;
  /** The operator in saved filter sets. */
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

/** Removes the "%" that the operator has added, but not those that the user has typed. */
export function withoutPattern(text: string, op: DatatableOperator): string {
  const rest = op.case.startsWith('%') ? text.replace(/^%/, '') : text;
  return op.case.endsWith('%') ? rest.replace(/%$/, '') : rest;
}

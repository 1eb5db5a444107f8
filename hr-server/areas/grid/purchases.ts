import type { Additions } from '../../additions';
import {
  gridSources,
  procedureRows,
  restRows,
  type GridRow,
  type GridSource,
} from '../../grid-query';
import { employeeOf } from '../../params';
import { procedure, rest } from '../../route';
import { dayFromToday } from '../../seeds';

// The rows of the sample grid: what each employee has bought for the organisation.

const COUNTS: Record<string, number> = { beatriz: 1300, rui: 12, emma: 0 };
const USUAL_COUNT = 35;

const ITEMS = [
  ['Cabo de rede', 'INF', 12.5],
  ['Almoço em Évora', 'REF', 18.9],
  ["Garrafões d'água", 'ESC', 9],
  ['Comboio para o Porto', 'TRA', 31.75],
  ['Ecrã de 27 polegadas', 'INF', 1234.5],
  ['Táxi, aeroporto', 'TRA', 22],
  ['Álbum de papel reciclado', 'ESC', 4.2],
  ['Devolução de teclado', 'INF', -45.99],
  ['Jantar com a equipa', 'REF', 186.4],
  ['<b>Toner</b> & <img src=x onerror=alert(1)>', 'ESC', 64],
  ['=1+1', 'ESC', 0],
] as const;

function purchase(index: number): GridRow {
  const [DESCR, CATEGORIA, price] = ITEMS[index % ITEMS.length];
  const hour = String(8 + (index % 12)).padStart(2, '0');
  return {
    REF: `C-${String(index + 1).padStart(4, '0')}`,
    DESCR: index % 29 === 28 ? '' : DESCR,
    VALOR: index % 31 === 30 ? null : Number((price * (1 + (index % 3))).toFixed(2)),
    DATA: index % 37 === 36 ? null : dayFromToday(-Math.floor(index / 2)),
    HORA: `${hour}:${index % 5 < 3 ? '00' : '30'}`,
    CATEGORIA,
    PAGO: index % 4 > 0,
    MEIO: ['C', 'N', 'T'][(index % 7) % 3],
  };
}

const purchases: GridSource = (call, code) => {
  const { login } = employeeOf(call, code || call.user.code);
  const rows = Array.from({ length: COUNTS[login] ?? USUAL_COUNT }, (_, index) => purchase(index));
  return { types: { VALOR: 'number', DATA: 'date' }, rows };
};

export const routes = [
  procedure('amostras_json.get_compras', (call) =>
    procedureRows(call, purchases(call, call.param('pv_cad_nre'))),
  ),
  rest('POST', 'amostras/:client/:source/:lang/compras', (call) =>
    restRows(call, purchases(call, String(call.body['pv_cad_nre'] ?? ''))),
  ),
];

for (const { pattern } of routes) gridSources.set(pattern, purchases);

export const additions: Additions = () => ({
  domains: {
    AMOSTRAS_CATEGORIA: [
      ['ESC', 'Escritório', 'Office'],
      ['INF', 'Informática', 'Computing'],
      ['REF', 'Refeições', 'Meals'],
      ['TRA', 'Transportes', 'Transport'],
    ],
  },
});

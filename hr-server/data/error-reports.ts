import type { GridRow } from '../grid-query';
import { hoursAgo } from '../seeds';

const FAULTS = [
  ['TypeError', "Cannot read properties of undefined (reading 'length')", 'Despesas/Relatorio'],
  ['HttpError', 'Não foi possível contactar o servidor.', 'GestaoTempo/Calendario'],
  ['OracleError', 'ORA-01403: não foram encontrados dados', 'Colaborador/Pessoal'],
  ['RangeError', 'Invalid time value', 'GestaoTempo/Assiduidade'],
  ['TypeError', "Cannot read properties of null (reading 'id')", 'Despesas/Viagens'],
  ['SyntaxError', 'Unexpected token <script>alert(1)</script> in JSON', 'FluxosTrabalho'],
  ['NotAllowedError', 'Permission to use the camera was denied', 'Despesas/Despesa'],
];

/** Such as "2026-03-14 17:42:05", in local time. */
export const timeStamp = (moment: Date) => moment.toLocaleString('sv');

/** The reports that a server starts with, oldest first. The last one has the id `lastId`. */
export function sampleReports(lastId: number, count = 45): GridRow[] {
  return Array.from({ length: count }, (_, index) => {
    const [type, message, screen] = FAULTS[index % FAULTS.length];
    const frames = Array.from({ length: 24 }, (_, depth) => `    at main.js:${index + 1}:${depth}`);
    const onPhone = index % 3 > 0;
    return {
      id: lastId - count + index + 1,
      message,
      type,
      origin: onPhone ? 'https://localhost' : 'https://rh.exemplo.pt',
      location: `/fenwa/${screen}`,
      error_stack: [`${type}: ${message}`, ...frames].join('\n'),
      created_date: timeStamp(hoursAgo((count - index) * 7.31)),
      login_id: [7, 3, 8, 0][index % 4],
      locale: index % 5 ? 'pt' : 'en',
      app: 'Tarvelo v1.0.0',
      schema: 'PROD',
      source: onPhone ? 'app' : 'web',
      user_agent: `Mozilla/5.0 (${onPhone ? 'Linux; Android 14' : 'X11; Linux x86_64'})`,
    };
  });
}

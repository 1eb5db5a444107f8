import { parametersOf } from '../data/parameters';
import { inLanguage, refusal, rest, type Call } from '../route';
import { requireAdministrator } from './domains';

const FAMILY = 'parameters/:client/:source/:lang';

function read({ org, param }: Call) {
  const nome = param('name');
  const place = [...parametersOf(org).keys()].indexOf(nome);
  return { id: place < 0 ? '' : String(place + 1), nome, valor: parametersOf(org).get(nome) ?? '' };
}

function write(call: Call) {
  requireAdministrator(call);
  const valor: unknown = Array.isArray(call.body) ? call.body[0]?.valor : undefined;
  if (typeof valor !== 'string') throw refusal(inLanguage(call, 'Valor em falta.', 'No value.'));
  parametersOf(call.org).set(call.param('name'), valor);
}

export const routes = [
  rest('GET', `${FAMILY}/parameter/:name/value`, read),
  rest('PUT', `${FAMILY}/parameter/:name/values`, write),
  // This server has no cache to clear.
  rest('DELETE', `${FAMILY}/cleanCache`, requireAdministrator),
];

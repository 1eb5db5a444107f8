import { HttpHeaders, HttpParams } from '@angular/common/http';
import type { RequestInfo } from './api-response';

const pad = (blanks: number) => ' '.repeat(blanks);
const isSecret = (name: string) => /pass/i.test(name);

/** The stack of an error report: the failed request, without any password. */
export function describeError(
  text: string,
  request: RequestInfo | null | undefined,
  status: number,
): string {
  const { url, method, data, options } = request ?? {};
  return [
    `Error: ${text}`,
    `    with Url ${url?.replace(/\?.*/s, withoutSecrets)}`,
    `    with Method ${method}`,
    `    with Status ${status}`,
    `    with Data Type ${dataType(data)}`,
    `    with Data Content ${dataContent(data)}`,
    '    with Options {',
    `${pad(9)}withCredentials: true,`,
    ...Object.entries(options ?? {}).flatMap(optionLines),
    `${pad(9)}}`,
  ].join('\n');
}

function dataType(data: unknown): string {
  if (data instanceof FormData) return 'FormData';
  return data && typeof data === 'object' ? 'JSON' : 'UrlEncoded';
}

function dataContent(data: unknown): string {
  if (!data) return '{}';
  if (data instanceof FormData) return `{\n${fieldLines([...data], 9)}`;
  if (typeof data === 'object') return `\n${pad(9)}\n${fieldLines(Object.entries(data), 7)}`;
  return withoutSecrets(String(data));
}

function fieldLines(fields: [string, unknown][], blanks: number): string {
  const lines = fields
    .filter(([name]) => !isSecret(name))
    .map(([name, value]) => `${name}: "${value}",`);
  return [...lines, '}'].map((line) => pad(blanks) + line).join('\n');
}

function withoutSecrets(query: string): string {
  const lead = /^[?&]/.exec(query)?.[0] ?? '';
  const pieces = query.slice(lead.length).split('&');
  return lead + pieces.filter((piece) => !isSecret(piece.split('=')[0])).join('&');
}

function optionLines([name, value]: [string, unknown]): string[] {
  if (!(value instanceof HttpHeaders || value instanceof HttpParams)) {
    return [`${pad(9)}${name}: ${value},`];
  }
  const keys = value.keys().filter((key) => !isSecret(key) && !/^authorization$/i.test(key));
  return [
    `${pad(9)}${value instanceof HttpHeaders ? 'headers' : 'Params'}: {`,
    ...keys.map((key) => `${pad(18)}${key}: ${value.get(key)},`),
    `${pad(9)}},`,
  ];
}

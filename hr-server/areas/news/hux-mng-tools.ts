import { readdirSync, readFileSync } from 'node:fs';
import { perOrganisation } from '../../organisation';
import { asListed } from '../../params';
import { Envelope, procedure, Raw, refuse, rest, type Call } from '../../route';
import { dayFromToday } from '../../seeds';
import { sampleNews } from './sample-news';

const PICTURES = new URL('pictures/', import.meta.url);

export const newsOf = perOrganisation(sampleNews);

function activeNews({ org }: Call) {
  const rows = newsOf(org).map(({ picture, documents = [], ...item }, place) => ({
    TITULO: item.title,
    SUBTITULO: item.subtitle,
    TEXTO: item.text,
    FOTO_NOME: picture ? `${picture}.svg` : '',
    FOTO_LINK: picture ? `noticias/fotos/${picture}.svg` : '',
    DATA_PUBLICACAO: dayFromToday(-item.daysAgo),
    DOCS: asListed(
      documents.map(({ name, type }, index) => ({
        ID: place * 10 + index + 1,
        DOC_LINK: `noticias/docs/${place}/${index}`,
        NOME: name,
        MIMETYPE: type,
      })),
    ),
  }));
  return new Envelope(1, rows);
}

function picture({ param, reply }: Call) {
  const file = readdirSync(PICTURES).find((name) => name === param('file'));
  if (file) return new Raw(readFileSync(new URL(file, PICTURES)), 'image/svg+xml');
  reply.code(404);
  return new Raw('Not found');
}

function download(call: Call) {
  const item = newsOf(call.org).at(Number(call.param('place')));
  const document = item?.documents?.[Number(call.param('index'))];
  if (document) return new Raw(document.content, document.type);
  throw refuse(call, 'O documento já não existe.', 'The document no longer exists.');
}

export const routes = [
  procedure('hux_mng_tools_json.get_hux_portal_noticias_active', activeNews),
  rest('GET', 'noticias/fotos/:file', picture, { open: true }),
  rest('GET', 'noticias/docs/:place/:index', download),
];

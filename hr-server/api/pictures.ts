import { logo, portrait } from '../data/pictures';
import { Raw, rest, type Call } from '../route';

const SVG = 'image/svg+xml';

function photo({ org, param, reply }: Call) {
  const place = org.people.findIndex(({ code }) => `${code}.svg` === param('file'));
  if (place >= 0) return new Raw(portrait(place), SVG);
  reply.code(404);
  return new Raw('Not found');
}

// A page asks for an image by its address alone, without the session's header.
const open = { open: true };

export const routes = [
  rest('GET', 'fotos/:file', photo, open),
  rest(
    'GET',
    'ui/:client/:source/config/app/:app/logo',
    ({ org }) => new Raw(logo(org), SVG),
    open,
  ),
];

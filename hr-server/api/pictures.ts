import { logo, portrait } from '../data/pictures';
import { uploadedLogos } from '../data/ui-configs';
import { Raw, rest, type Call } from '../route';

const SVG = 'image/svg+xml';

function photo({ org, param, reply }: Call) {
  const place = org.people.findIndex(({ code }) => `${code}.svg` === param('file'));
  if (place >= 0) return new Raw(portrait(place), SVG);
  reply.code(404);
  return new Raw('Not found');
}

function companyLogo({ org, param }: Call) {
  const uploaded = uploadedLogos(org).get(param('app'));
  return uploaded ? new Raw(uploaded.content, uploaded.type) : new Raw(logo(org), SVG);
}

// Open without a session, since browsers request images without the session's header.
const open = { open: true };

export const routes = [
  rest('GET', 'fotos/:file', photo, open),
  rest('GET', 'ui/:client/:source/config/app/:app/logo', companyLogo, open),
];

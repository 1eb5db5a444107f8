import { Raw, refusal, rest, type Call } from '../route';
import { openSession, sendSessionCookie } from '../sessions';

const APP_ADDRESS = 'tarvelo://auth';

const page = (body: string) =>
  new Raw(
    `<!doctype html><html lang="pt"><meta name="viewport" content="width=device-width">
    <title>Conta da empresa</title>
    <style>body{max-width:20rem;margin:3rem auto;font:1rem sans-serif}a{display:block;padding:1rem 0}</style>
    <h1>Conta da empresa</h1>${body}</html>`,
    'text/html; charset=utf-8',
  );

/**
 * Stands in for the identity provider, and for the HR server's part in such a sign-in. It only asks
 * who you are.
 */
function provider(call: Call) {
  const { org, param } = call;
  if (!org.providers[param('provider')]?.enabled) return refusal('Fornecedor desconhecido.');
  const people = org.people.filter((person) => !person.passwordExpired);
  const person = people.find(({ login }) => login === param('as'));
  const from = pageOrigin(call);
  if (!person) {
    const links = people.map(({ login, name }) => {
      const query = new URLSearchParams({ as: login, mobile: param('mobile'), from });
      return `<a href="?${query}">${name}</a>`;
    });
    return page(`<p>Escolha com quem quer entrar.</p>${links.join('')}`);
  }

  const session = openSession(call, person);
  if (param('mobile')) return returnToApp(`${APP_ADDRESS}?session=${session.token};`, from);
  sendSessionCookie(call, session);
  call.reply.redirect(`${from}/${org.code}/`);
  return new Raw();
}

/**
 * The origin of the client's page. If that page is on another host, returns this server's own
 * origin, so that a foreign page can't get the session.
 */
function pageOrigin({ param, request, address }: Call): string {
  const asked = param('from') || request.headers.referer || '';
  const own = new URL(address);
  return URL.canParse(asked) && new URL(asked).hostname === own.hostname
    ? new URL(asked).origin
    : own.origin;
}

/**
 * Returns to the phone app by its address scheme, or to a phone build in a browser by a message.
 */
function returnToApp(openUrl: string, origin: string) {
  return page(`<script>
    const [openUrl, client] = ${JSON.stringify([openUrl, origin])};
    if (window.opener) opener.postMessage({ openUrl }, client);
    else location.replace(openUrl);
  </script><a href="${openUrl}">Voltar à aplicação</a>`);
}

const open = { open: true };

export const routes = [
  rest('GET', 'auth/providers/:client', ({ org }) => org.providers, open),
  rest('GET', 'auth/:provider/:client', provider, open),
];

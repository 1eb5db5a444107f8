import { createHash } from 'node:crypto';

/** The hash of the few lines of script that stand in the page itself. */
function ownScript(page) {
  const lines = /<script>(.*?)<\/script>/s.exec(page)?.[1] ?? '';
  // A browser hashes them as it has parsed them, whatever their endings were.
  const hash = createHash('sha256').update(lines.replaceAll('\r\n', '\n')).digest('base64');
  return `'sha256-${hash}'`;
}

/**
 * What the page may load: its own files, and requests and pictures from `servers` too. The session
 * token lies in the browser's storage, so no foreign script may run.
 */
function policy(page, own, servers) {
  return [
    "default-src 'none'",
    `script-src ${own} ${ownScript(page)}`,
    `style-src ${own} 'unsafe-inline'`,
    `font-src ${own}`,
    `img-src ${[own, ...servers].join(' ')} data: blob:`,
    `connect-src ${[own, ...servers].join(' ')}`,
    "base-uri 'none'",
    "form-action 'none'",
  ].join('; ');
}

/** The headers of a browser build's files. `docs/operating.md` names them too. */
export function pageHeaders(page, servers = []) {
  return {
    'Content-Security-Policy': `${policy(page, "'self'", servers)}; frame-ancestors 'none'`,
    'X-Content-Type-Options': 'nosniff',
    'Referrer-Policy': 'strict-origin-when-cross-origin',
    'Permissions-Policy': 'camera=(self), microphone=(), geolocation=()',
    'Strict-Transport-Security': 'max-age=31536000',
    'Cross-Origin-Opener-Policy': 'same-origin',
    'Cross-Origin-Resource-Policy': 'same-origin',
  };
}

/** The phone's page with its policy inside: nobody sends headers there, and its user names the server. */
export function withPolicy(page) {
  // The app's own files have this scheme on an iPhone.
  const content = policy(page, "'self' capacitor:", ['https:', 'http:']);
  return page.replace(
    '<head>',
    `<head><meta http-equiv="Content-Security-Policy" content="${content}" />`,
  );
}

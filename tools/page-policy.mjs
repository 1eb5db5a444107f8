import { createHash } from 'node:crypto';

/** The hash of the page's inline script. */
function ownScript(page) {
  const lines = /<script>(.*?)<\/script>/s.exec(page)?.[1] ?? '';
  // Browsers turn all line ends into "\n" before they hash the script.
  const hash = createHash('sha256').update(lines.replaceAll('\r\n', '\n')).digest('base64');
  return `'sha256-${hash}'`;
}

/**
 * The Content Security Policy. The page may load its own files, and may also send requests to
 * `servers` and show their pictures. No foreign script may run: it could read the session token in
 * the browser's storage.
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

/**
 * Writes the policy into the phone app's page, since nothing sends HTTP headers there. It allows
 * all servers, because the user chooses one.
 */
export function withPolicy(page) {
  // The app's own files have this scheme on an iPhone.
  const content = policy(page, "'self' capacitor:", ['https:', 'http:']);
  return page.replace(
    '<head>',
    `<head><meta http-equiv="Content-Security-Policy" content="${content}" />`,
  );
}

const HOST = /^([\w-]+\.)+[a-z]{2,}(:\d+)?(?=[/?#]|$)/i;

/** Adds "https://" to an address like "www.a.pt", which browsers take for a path on this site. */
export function withScheme(address: string): string {
  const trimmed = address.trim();
  return HOST.test(trimmed) ? `https://${trimmed}` : address;
}

/** Makes the links in `html` open in a new tab, so that this page stays open. */
export function withLinksInNewTab(html: string): string {
  if (!/<a\s/i.test(html)) return html;
  const { body } = new DOMParser().parseFromString(html, 'text/html');
  for (const link of body.querySelectorAll('a')) {
    const address = withScheme(link.getAttribute('href') ?? '');
    if (!address || address.startsWith('#')) continue;
    link.setAttribute('href', address);
    if (/^https?:$/.test(link.protocol)) link.target = '_blank';
  }
  return body.innerHTML;
}

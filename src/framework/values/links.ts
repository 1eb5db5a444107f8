const HOST = /^([\w-]+\.)+[a-z]{2,}(:\d+)?(?=[/?#]|$)/i;

/** The address as its author meant it: "www.a.pt" alone would lead to a place within this page's own. */
export function withScheme(address: string): string {
  const trimmed = address.trim();
  return HOST.test(trimmed) ? `https://${trimmed}` : address;
}

/** HTML whose links to other pages open beside this one, which would else be gone. */
export function withLinksBeside(html: string): string {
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

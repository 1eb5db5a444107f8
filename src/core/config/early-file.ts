declare global {
  interface Window {
    /** Set by index.html. A request that failed has no response. */
    earlyFile?: { name: string; response: Promise<Response | undefined> };
  }
}

/** The content of the file, if the page has asked for it already. Only once: a retry asks anew. */
export function takeEarlyFile(name: string): Promise<unknown> | undefined {
  const early = window.earlyFile;
  window.earlyFile = undefined;
  if (early?.name !== name) return undefined;
  return early.response.then(async (response) =>
    response?.ok ? JSON.parse((await response.text()) || 'null') : undefined,
  );
}

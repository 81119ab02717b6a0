/** A host that exists nowhere. The main process answers every request to it. */
export const PAGE_HOST = 'kelvo-hub.invalid'
export const PAGE_ORIGIN = `https://${PAGE_HOST}`
export const PAGE_URL = `${PAGE_ORIGIN}/index.html`
/** Paths that begin like this return the values that the page reads synchronously. */
export const PROVIDERS_PATH = '/.provided/'

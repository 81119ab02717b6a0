/** An address that exists nowhere: every request to it is answered by the main process. */
export const PAGE_HOST = 'kelvo-hub.invalid'
export const PAGE_ORIGIN = `https://${PAGE_HOST}`
export const PAGE_URL = `${PAGE_ORIGIN}/index.html`
/** Below this path stand the values that the page reads synchronously. */
export const PROVIDERS_PATH = '/.provided/'

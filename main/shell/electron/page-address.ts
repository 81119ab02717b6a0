export const PAGE_SCHEME = 'hub'
export const ELECTRON_PAGE_HOST = 'app'
export const ELECTRON_PAGE_ORIGIN = `${PAGE_SCHEME}://${ELECTRON_PAGE_HOST}`
export const ELECTRON_PAGE_URL = `${ELECTRON_PAGE_ORIGIN}/index.html`

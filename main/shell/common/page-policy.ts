/**
 * What the page may load and reach. Pictures and data come from the backend's own addresses, which only the session
 * knows; programs come from the hub alone. As a header it also holds for what a `<meta>` cannot forbid.
 */
export const PAGE_POLICY = [
  `default-src 'self'`,
  `script-src 'self'`,
  `style-src 'self'`,
  `img-src * data: blob:`,
  `media-src * blob:`,
  `connect-src *`,
  `frame-src https:`,
  `object-src 'none'`,
  `base-uri 'none'`,
  `form-action 'none'`,
  `frame-ancestors 'none'`,
].join('; ')

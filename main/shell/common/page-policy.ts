/**
 * What the page may load and reach. Pictures and data come from the backend's own addresses, which only the session
 * knows; programs come from the hub alone. As a header it also holds for what a `<meta>` cannot forbid.
 */
const PAGE_POLICY = [
  `default-src 'self'`,
  `script-src 'self'`,
  `style-src 'self'`,
  `img-src * data: blob:`,
  `media-src * blob:`,
  `connect-src *`,
  `frame-src 'self' https:`,
  `object-src 'none'`,
  `base-uri 'none'`,
  `form-action 'none'`,
  `frame-ancestors 'none'`,
].join('; ')

/** Pages that the assistant has written bring scripts and styles from anywhere, and have nothing of the hub. */
const PREVIEW_POLICY = [
  `sandbox allow-scripts`,
  `default-src https: data: blob:`,
  `script-src 'unsafe-inline' 'unsafe-eval' https:`,
  `style-src 'unsafe-inline' https:`,
  `frame-ancestors 'self'`,
].join('; ')

export const policyOf = ({ pathname }: URL): string =>
  pathname === '/preview.html' ? PREVIEW_POLICY : PAGE_POLICY

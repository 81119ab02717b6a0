/**
 * What the page may load and connect to. Pictures and data come from backend addresses that are known only after
 * sign-in, but scripts only from the hub. This is sent as a header, since a `<meta>` tag cannot forbid all of it.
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

/**
 * For previews of pages that the assistant has written. They may load scripts and styles from anywhere, but have no
 * access to the hub.
 */
const PREVIEW_POLICY = [
  `sandbox allow-scripts`,
  `default-src https: data: blob:`,
  `script-src 'unsafe-inline' 'unsafe-eval' https:`,
  `style-src 'unsafe-inline' https:`,
  `frame-ancestors 'self'`,
].join('; ')

export const policyOf = ({ pathname }: URL): string =>
  pathname === '/preview.html' ? PREVIEW_POLICY : PAGE_POLICY

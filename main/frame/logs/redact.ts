/**
 * The last guard before a log file. Callers leave secrets out themselves; but an error's text or a printed
 * record can carry one that nobody thought of, and logs are sent to support.
 */
const HIDDEN = '[Redacted]'

const SECRET_NAMES = '(?:access|refresh|id)_?token|client_?secret|api_?key|password|authorization'

/** A named value between quotes, in JSON, in JSON inside JSON, and as the console prints records. */
const QUOTED_SECRET = new RegExp(
  `\\b(${SECRET_NAMES})(\\\\*["']?\\s*[:=]\\s*)(\\\\*)(["'])(?:.*?)(?<!\\\\)\\3\\4`,
  'gi',
)
const BEARER = /\b(Bearer)\s+[\w.~+/=-]+/g
const ENCODED_RECORD = /\beyJ[\w.-]+/g
const ADDRESS = /\b[a-z][a-z0-9+.-]{1,20}:\/\/[^\s"'<>]+/gi
const SIGNED = /(?:signature|sig|token|secret|code)=/i

/** An access token has three parts. An expression that looks for them takes minutes over some long texts. */
const hideToken = (encoded: string): string => (encoded.split('.').length > 2 ? HIDDEN : encoded)

/** An address whose query signs it, or holds a token or a sign-in code, opens what it names to every reader. */
function hideSignedQuery(address: string): string {
  const end = address.indexOf('?')
  return end !== -1 && SIGNED.test(address.slice(end)) ? `${address.slice(0, end)}?${HIDDEN}` : address
}

export function redact(text: string, { showSignedUrls = false } = {}): string {
  const withoutSecrets = text
    .replace(QUOTED_SECRET, `$1$2$3$4${HIDDEN}$3$4`)
    .replace(BEARER, `$1 ${HIDDEN}`)
    .replace(ENCODED_RECORD, hideToken)
  return showSignedUrls ? withoutSecrets : withoutSecrets.replace(ADDRESS, hideSignedQuery)
}

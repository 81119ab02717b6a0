/** Signed addresses give access to anybody who reads them, so they must never appear in logs or messages. */
export const REDACTED = '[Redacted]'

/**
 * The query of an address. Also matches invalid, incomplete and doubly encoded addresses, which servers may repeat in
 * their errors.
 */
const QUERY = /(\?|%3F)([^\s"'<>]*[^\s"'<>\\])/gi
const SIGNS = /(?:signature|sig|token|secret|code|credential|key)(?:=|%3D)/i

/** A signature outside an address: a single query parameter, or an XML element in a storage server's error. */
const LONE_FIELD = /\b((?:x-\w+-)?(?:signature|sig|credential|security-token))(=|%3D)[^&\s"'<>\\]+/gi
const ELEMENT = /<(\w+)>[^<]*/g
const SECRET_ELEMENT = /signature|stringtosign|canonicalrequest|accesskeyid|token/i

export const hideSignatures = (text: string): string =>
  text
    .replace(QUERY, (whole, start: string, fields: string) => (SIGNS.test(fields) ? start + REDACTED : whole))
    .replace(LONE_FIELD, `$1$2${REDACTED}`)
    .replace(ELEMENT, (whole, name: string) => (SECRET_ELEMENT.test(name) ? `<${name}>${REDACTED}` : whole))

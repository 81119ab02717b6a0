/** A signed address opens what it names to whoever reads it, so neither a log nor a message may show one. */
export const REDACTED = '[Redacted]'

/** Also of an address that is misspelt, cut off, or encoded once more as when a server repeats what it refuses. */
const QUERY = /(\?|%3F)([^\s"'<>]*[^\s"'<>\\])/gi
const SIGNS = /(?:signature|sig|token|secret|code|credential|key)(?:=|%3D)/i

/** A signature without its address: a single field of the query, or an element of a storage's refusal. */
const LONE_FIELD = /\b((?:x-\w+-)?(?:signature|sig|credential|security-token))(=|%3D)[^&\s"'<>\\]+/gi
const ELEMENT = /<(\w+)>[^<]*/g
const SECRET_ELEMENT = /signature|stringtosign|canonicalrequest|accesskeyid|token/i

export const hideSignatures = (text: string): string =>
  text
    .replace(QUERY, (whole, start: string, fields: string) => (SIGNS.test(fields) ? start + REDACTED : whole))
    .replace(LONE_FIELD, `$1$2${REDACTED}`)
    .replace(ELEMENT, (whole, name: string) => (SECRET_ELEMENT.test(name) ? `<${name}>${REDACTED}` : whole))

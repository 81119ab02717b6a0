/**
 * The last guard before a log file. Callers leave secrets out themselves; but an error's text or a printed
 * record can carry one that nobody thought of, and logs are sent to support.
 */
import { hideSignatures, REDACTED } from '../../../shared/request/signed-addresses.ts'

/** "newPassword", "x-api-key", "STUDIO_SECRET": whatever ends like this holds a secret. */
const SECRET_NAME =
  '[\\w-]{0,60}(?:token|secret|password|passphrase|(?:api|access|private|encryption|signing)[_-]?key|authorization|cookie|env_?vars)'

const NAME = `(?<![\\w-])(${SECRET_NAME})`
/** In JSON, in JSON inside JSON, as the console prints records, and between the two fields of a header's record. */
const SEPARATOR = `(\\\\*["']?\\s*(?:=>|:|=(?!>)|,\\s*\\\\*["']?value\\\\*["']?\\s*:)\\s*)`

const QUOTED = new RegExp(`${NAME}${SEPARATOR}(\\\\*)(["'\`])(?:.*?)(?<!\\\\)\\3\\4`, 'gi')
/** Such a header's value may hold blanks. */
const HEADER = /(?<![\w-])((?:set-|proxy-)?(?:cookie|authorization)\s*[:=]\s*)(?![\s"'`\\[])[^"'\r\n\\]+/gi

/** No secret, but what messages about a field say of it. */
const PLAIN_WORD = '(?:null|undefined|true|false|string|number|boolean|unknown)(?![\\w-])'
const unquotedAfter = (name: string) =>
  new RegExp(`${name}${SEPARATOR}(\\\\*["']?)(?!\\[|\\(|\\{|${PLAIN_WORD})[^\\s"',;&)}\\]\\\\]+`, 'gi')
const UNQUOTED = unquotedAfter(NAME)
const UNQUOTED_OUTSIDE_QUERIES = unquotedAfter(NAME.replace('[\\w-]', '[\\w?&-]'))
/** On a command line as it was typed, and in a list of arguments. */
const OPTION = `(--${SECRET_NAME}\\\\*["']?[\\s,]+)`
const QUOTED_OPTION = new RegExp(`${OPTION}(\\\\*["'])(?!--).*?(?=\\2|$)`, 'gim')
const UNQUOTED_OPTION = new RegExp(`${OPTION}(?!-|\\\\*["'])[^\\s"']+`, 'gi')

const BEARER = /\b(Bearer)\s+[\w.~+/=-]+/g
const BASIC = /\b(Basic)\s+([A-Za-z0-9+/]{4,}={0,2})/g
const ENCODED_RECORD = /\beyJ[\w.-]+/g
const LOGIN_IN_ADDRESS = /:\/\/[^\s/?#@"'<>]{1,500}@/g

/** Most lines hold nothing of all that, and a started game prints many. */
const MAY_HOLD_SECRET =
  /token|secret|pass|key|authori|cookie|env_?vars|bearer|basic|eyJ|signature|sig=|[?@]|%3F/i

/** An access token has three parts. An expression that looks for them takes minutes over some long texts. */
const hideToken = (encoded: string): string => (encoded.split('.').length > 2 ? REDACTED : encoded)

/** "Basic settings" is no login: one holds a name, a colon and a password. */
const hideLogin = (whole: string, scheme: string, encoded: string): string =>
  Buffer.from(encoded, 'base64').includes(':') ? `${scheme} ${REDACTED}` : whole

export function redact(text: string, { showSignedUrls = false } = {}): string {
  if (!MAY_HOLD_SECRET.test(text)) return text
  return (showSignedUrls ? text : hideSignatures(text))
    .replace(QUOTED, `$1$2$3$4${REDACTED}$3$4`)
    .replace(HEADER, `$1${REDACTED}`)
    .replace(showSignedUrls ? UNQUOTED_OUTSIDE_QUERIES : UNQUOTED, `$1$2$3${REDACTED}`)
    .replace(QUOTED_OPTION, `$1$2${REDACTED}`)
    .replace(UNQUOTED_OPTION, `$1${REDACTED}`)
    .replace(BEARER, `$1 ${REDACTED}`)
    .replace(BASIC, hideLogin)
    .replace(ENCODED_RECORD, hideToken)
    .replace(LOGIN_IN_ADDRESS, `://${REDACTED}@`)
}

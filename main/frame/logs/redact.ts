/**
 * Removes secrets from text right before it reaches a log file. Callers leave secrets out themselves, but an error
 * message or a printed record can still contain one, and logs are sent to support.
 */
import { hideSignatures, REDACTED } from '../../../shared/request/signed-addresses.ts'

/** Names with these endings hold a secret: "newPassword", "x-api-key", "STUDIO_SECRET". */
const SECRET_NAME =
  '[\\w-]{0,60}(?:token|secret|password|passphrase|(?:api|access|private|encryption|signing)[_-]?key|authorization|cookie|env_?vars)'

const NAME = `(?<![\\w-])(${SECRET_NAME})`
/**
 * What separates a name from its value: in JSON, in JSON inside a JSON text, in records as the console prints them,
 * and between the two fields of a header's record.
 */
const SEPARATOR = `(\\\\*["']?\\s*(?:=>|:|=(?!>)|,\\s*\\\\*["']?value\\\\*["']?\\s*:)\\s*)`

const QUOTED = new RegExp(`${NAME}${SEPARATOR}(\\\\*)(["'\`])(?:.*?)(?<!\\\\)\\3\\4`, 'gi')
/** The value of these headers may contain blanks. */
const HEADER = /(?<![\w-])((?:set-|proxy-)?(?:cookie|authorization)\s*[:=]\s*)(?![\s"'`\\[])[^"'\r\n\\]+/gi

/** Messages describe fields with these words, which are no secrets. */
const PLAIN_WORD = '(?:null|undefined|true|false|string|number|boolean|unknown)(?![\\w-])'
const unquotedAfter = (name: string) =>
  new RegExp(`${name}${SEPARATOR}(\\\\*["']?)(?!\\[|\\(|\\{|${PLAIN_WORD})[^\\s"',;&)}\\]\\\\]+`, 'gi')
const UNQUOTED = unquotedAfter(NAME)
const UNQUOTED_OUTSIDE_QUERIES = unquotedAfter(NAME.replace('[\\w-]', '[\\w?&-]'))
/** An option on a command line or in a list of arguments. */
const OPTION = `(--${SECRET_NAME}\\\\*["']?[\\s,]+)`
const QUOTED_OPTION = new RegExp(`${OPTION}(\\\\*["'])(?!--).*?(?=\\2|$)`, 'gim')
const UNQUOTED_OPTION = new RegExp(`${OPTION}(?!--|\\\\*["'])[^\\s"']+`, 'gi')

const BEARER = /\b(Bearer)\s+[\w.~+/=-]+/g
const BASIC = /\b(Basic)\s+([A-Za-z0-9+/]{4,}={0,2})/g
const ENCODED_RECORD = /\beyJ[\w.-]+/g
const LOGIN_IN_ADDRESS = /:\/\/[^\s/?#@"'<>]{1,500}@/g

/** A quick test, since most lines contain no secret and a running game prints many lines. */
const MAY_HOLD_SECRET =
  /token|secret|pass|key|authori|cookie|env_?vars|bearer|basic|eyJ|signature|sig=|[?@]|%3F/i

/** An access token has three parts. A regular expression that checks for them takes minutes on some long texts. */
const hideToken = (encoded: string): string => (encoded.split('.').length > 2 ? REDACTED : encoded)

/** A login contains a name, a colon and a password, so the words "Basic settings" are left alone. */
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

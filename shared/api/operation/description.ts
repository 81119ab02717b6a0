import type { Codec } from '../../core/codec.ts'
import type { APIParamURLs } from '../../frame/app-vars.ts'
import type { HeaderFields } from '../../request/fetch-api.ts'
import type { RequestToSign } from '../../request/signing.ts'

export type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'

/** Returns the `Response` itself without reading its body. */
export const unread = 'unread'
/** Returns the body as a string. */
export const plainText = 'plain text'

export type ReplyForm = Codec<unknown> | typeof unread | typeof plainText

export type PathValue = string | number

/** Builds the query or the body from the arguments that are not part of the path. */
export type Rule<Fields, Path, Made> = (fields: Fields, path: Path) => Made

export interface Variants {
  nullsInQuery?: 'dropped'
  emptyQuery?: 'none'
  moreHeaders?: HeaderFields | ((request: RequestToSign) => Promise<HeaderFields>)
  base?: keyof APIParamURLs
}

/** Everything that defines an operation. */
export interface Description extends Variants {
  method: Method
  /** Relative to the base URL. Arguments fill the {names}. */
  path: string
  reply: ReplyForm
  query?: Rule<never, never, object>
  body?: Rule<never, never, unknown>
  headers: 'token and JSON' | 'token only' | 'JSON' | 'none'
  signal: 'caller' | 'own' | 'none'
}

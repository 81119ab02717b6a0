import type { Codec } from '../../core/codec.ts'
import type { APIParamURLs } from '../../frame/app-vars.ts'
import type { HeaderFields } from '../../request/fetch-api.ts'
import type { RequestToSign } from '../../request/signing.ts'

export type Method = 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE'

/** The accepted reply itself, its body unread. */
export const unread = 'unread'
/** The reply's body as text. */
export const plainText = 'plain text'

export type ReplyForm = Codec<unknown> | typeof unread | typeof plainText

export type PathValue = string | number

/** Makes a query or a body of the arguments that are not in the path. */
export type Rule<Fields, Path, Made> = (fields: Fields, path: Path) => Made

export interface Variants {
  nullsInQuery?: 'dropped'
  emptyQuery?: 'none'
  moreHeaders?: HeaderFields | ((request: RequestToSign) => Promise<HeaderFields>)
  base?: keyof APIParamURLs
}

/** Everything that tells one operation from another. */
export interface Description extends Variants {
  method: Method
  /** Relative to the base address, with {names} for the values of the arguments. */
  path: string
  reply: ReplyForm
  query?: Rule<never, never, object>
  body?: Rule<never, never, unknown>
  headers: 'token and JSON' | 'token only' | 'JSON' | 'none'
  signal: 'caller' | 'own' | 'none'
}

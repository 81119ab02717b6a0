import { anything } from '../../core/codec.ts'
import type { ErrorRecord } from '../../core/errors.ts'
import { makeSerializableErrorCodec, noData } from '../../core/errors.ts'

/** Why the package file of a build was not found: there is none, there are several, or the folder can't be read. */
export const makeFindPkgErrors = <const Console extends string>(console: Console) => ({
  missing: makeSerializableErrorCodec(`${console}FindPkgMissing` as const, noData),
  ambiguous: makeSerializableErrorCodec(`${console}FindPkgAmbiguous` as const, noData),
  /** The data is the reason why the folder can't be read. */
  unknown: makeSerializableErrorCodec(`${console}FindPkgUnknownError` as const, anything),
})

export type FindPkgErrors<Console extends string = string> = ReturnType<typeof makeFindPkgErrors<Console>>

export type FindPkgError<Console extends string = string> =
  ErrorRecord<`${Console}FindPkg${'Missing' | 'Ambiguous' | 'UnknownError'}`>

import { anything } from '../../core/codec.ts'
import type { ErrorRecord } from '../../core/errors.ts'
import { makeSerializableErrorCodec, noData } from '../../core/errors.ts'

/** Why a build folder has no one package. */
export const makeFindPkgErrors = <const Console extends string>(console: Console) => ({
  missing: makeSerializableErrorCodec(`${console}FindPkgMissing` as const, noData),
  ambiguous: makeSerializableErrorCodec(`${console}FindPkgAmbiguous` as const, noData),
  /** Its data is why the folder could not be read. */
  unknown: makeSerializableErrorCodec(`${console}FindPkgUnknownError` as const, anything),
})

export type FindPkgErrors<Console extends string = string> = ReturnType<typeof makeFindPkgErrors<Console>>

export type FindPkgError<Console extends string = string> =
  ErrorRecord<`${Console}FindPkg${'Missing' | 'Ambiguous' | 'UnknownError'}`>

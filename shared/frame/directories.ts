/** The folders that builds are installed to. */
import { anything, list, nameOf, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'
import { makeSerializableErrorCodec } from '../core/errors.ts'

export const DirectoryCodec = record({ path: text }, 'Directory')
export type Directory = TypeOf<typeof DirectoryCodec>

export const DirectoryArrayCodec = list(DirectoryCodec)

/** All folders that the member has added, and the default one. */
export const DirectoryMapCodec = record({ map: DirectoryArrayCodec, default: text }, 'DirectoryMap')
export type DirectoryMap = TypeOf<typeof DirectoryMapCodec>

export const DirectoryErrorTypes = Enum('permission', 'unknown')

export const DirectoryError = makeSerializableErrorCodec(
  'Directory',
  record({ type: nameOf(DirectoryErrorTypes), payload: anything }),
)
export type DirectoryErrorRecord = TypeOf<typeof DirectoryError.codec>
export const makeDirectoryError = DirectoryError.make

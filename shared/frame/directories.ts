/** The folders into which builds are installed. */
import { anything, list, nameOf, record, text } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'
import { makeSerializableErrorCodec } from '../core/errors.ts'

export const DirectoryCodec = record({ path: text }, 'Directory')
export type Directory = TypeOf<typeof DirectoryCodec>

export const DirectoryArrayCodec = list(DirectoryCodec)

/** The folders that the member added, and the one that is offered first. */
export const DirectoryMapCodec = record({ map: DirectoryArrayCodec, default: text }, 'DirectoryMap')
export type DirectoryMap = TypeOf<typeof DirectoryMapCodec>

export const DirectoryErrorTypes = Enum('permission', 'unknown')

export const DirectoryError = makeSerializableErrorCodec(
  'Directory',
  record({ type: nameOf(DirectoryErrorTypes), payload: anything }),
)
export type DirectoryErrorRecord = TypeOf<typeof DirectoryError.codec>
export const makeDirectoryError = DirectoryError.make

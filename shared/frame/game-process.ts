/** Errors and output of games that the hub starts. */
import {
  anything,
  literal,
  nameOf,
  nullable,
  number,
  oneOf,
  optional,
  record,
  text,
  union,
} from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { Enum } from '../core/enum.ts'
import { makeSerializableErrorCodec } from '../core/errors.ts'

export const SpawnerErrorTypes = Enum('missingFile', 'runtime', 'unknown')

export const SpawnerError = makeSerializableErrorCodec(
  'SpawnerError',
  record({ type: nameOf(SpawnerErrorTypes), payload: anything }),
)
export type SpawnerErrorRecord = TypeOf<typeof SpawnerError.codec>
export const makeSpawnerError = SpawnerError.make

/** A part of the game's output, or its exit. */
export const SubprocessLogCodec = union(
  record({ type: oneOf('out', 'err'), payload: text }),
  record({ type: literal('exit'), code: nullable(number), pid: optional(number) }),
)
export type SubprocessLog = TypeOf<typeof SubprocessLogCodec>

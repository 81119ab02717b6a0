/** Named states are small texts that are kept on disk. Their keys are lists of strings. */
import { channelTable, endpoint } from '../bridge/channels.ts'
import { list, literal, nullable, record, text, trusted } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../core/errors.ts'
import type { Result } from '../core/result.ts'

/** The key is empty or leads out of the folder of named states. */
export const EmptyKeyError = makeSerializableErrorCodec('EmptyKeyError', noData)
export const WriteError = makeSerializableErrorCodec('WriteError', noData)
/** "ENOENT" if nothing is saved under the key, null if the value can't be read at the moment. */
export const LoadError = makeSerializableErrorCodec('LoadError', nullable(literal('ENOENT')))

export type SaveResult = Result<TypeOf<typeof EmptyKeyError.codec | typeof WriteError.codec>, true>
export type LoadResult = Result<TypeOf<typeof EmptyKeyError.codec | typeof LoadError.codec>, string>
export type RemoveResult = Result<TypeOf<typeof EmptyKeyError.codec>, null>

const KeyCodec = list(text)

export const StateManagerChannels = channelTable('/module/stateManager', {
  savePersistentNamedStateAsync: endpoint(
    record({ key: KeyCodec, data: text }),
    trusted<SaveResult>('SaveResult'),
  ),
  loadPersistentNamedState: endpoint(record({ key: KeyCodec }), trusted<LoadResult>('LoadResult')),
  removePersistentNamedState: endpoint(record({ key: KeyCodec }), trusted<RemoveResult>('RemoveResult')),
})

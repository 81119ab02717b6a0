/** Small texts that survive a restart, each under a key that is a list of texts. */
import { channelTable, endpoint } from '../bridge/channels.ts'
import { list, literal, nullable, record, text, trusted } from '../core/codec.ts'
import type { TypeOf } from '../core/codec.ts'
import { makeSerializableErrorCodec, noData } from '../core/errors.ts'
import type { Result } from '../core/result.ts'

/** No element is left of the key, or it leads out of the folder of named states. */
export const EmptyKeyError = makeSerializableErrorCodec('EmptyKeyError', noData)
export const WriteError = makeSerializableErrorCodec('WriteError', noData)
/** "ENOENT" for a value that was never saved, null for one that can't be read now. */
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

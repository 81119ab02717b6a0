import { boolean, decodeJson, dictionary, optionalOrNull, record } from '../../../../shared/core/codec.ts'
import type { TypeOf } from '../../../../shared/core/codec.ts'
import { isLeft } from '../../../../shared/core/result.ts'
import { stateManagerRendererProxy } from '../../proxies/frame.ts'

/** Stored under this name by older versions, so the misspelling stays. */
const key = ['subscribed-channel-track-auoto-update-key']

const TrackSubscribeChannelCodec = dictionary(
  optionalOrNull(dictionary(record({ enabledAutoUpdate: boolean }))),
  'TrackSubscribeChannel',
)
const SubscribeChannelByUserIdCodec = dictionary(TrackSubscribeChannelCodec, 'SubscribeChannelByUserId')
export type SubscribeChannelByUserId = TypeOf<typeof SubscribeChannelByUserIdCodec>

/** Which tracks each member let update by themselves, as older versions kept it. */
export async function loadPersistentsSubscribedChannelTrackAutoUpdate(): Promise<SubscribeChannelByUserId | null> {
  const stored = await stateManagerRendererProxy.bridge.loadPersistentNamedState({ key })
  return isLeft(stored) ? null : decodeJson(SubscribeChannelByUserIdCodec, stored.right)
}

/** A text that cannot be understood stays where it is. */
export async function removeSubscribedChannel(): Promise<void> {
  const isStored = await loadPersistentsSubscribedChannelTrackAutoUpdate()
  if (isStored) await stateManagerRendererProxy.bridge.removePersistentNamedState({ key })
}

const state = { removeSubscribedChannelStorage: removeSubscribedChannel }

export const useSubscribedChannelState = () => state

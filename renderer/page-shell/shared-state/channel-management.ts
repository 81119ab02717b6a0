/** What the screens of channels, builds and uploads share about the channels of the open game. */
import { boolean } from '../../../shared/core/codec.ts'
import { atom, useAtom } from 'jotai'
import type { PrimitiveAtom } from 'jotai'
import { atomWithLazy } from 'jotai/utils'
import { useCallback } from 'react'

import { fetchPlatformList } from '../../../shared/api/builds/operations.ts'
import { Enum } from '../../../shared/core/enum.ts'
import type { NameOf } from '../../../shared/core/enum.ts'
import { cachedQuery, everyPage, once } from '../../foundation/backend/backend.ts'
import { useMember } from '../../foundation/state/state.ts'
import { CHANNEL_PER_TYPE_LIMIT, useSubscribedChannels } from './subscribed-channels.ts'
import { keptHere } from '../../foundation/hooks/hooks.ts'

export { CHANNEL_PER_TYPE_LIMIT } from './subscribed-channels.ts'
export type { SubscribedChannels } from './subscribed-channels.ts'

/** What cannot be done with a channel while the member follows as many as allowed. */
export const UnableToMoveChannelEnum = Enum('join', 'archive', 'unarchive', 'create', 'playtest')

interface Refusal {
  isShow: boolean
  type?: NameOf<typeof UnableToMoveChannelEnum>
}

const isCreateChannelModalOpenAtom = atom(false)
const refusalAtom = atom<Refusal>({ isShow: false })
const uploadsAtom = atom<ReadonlyMap<string, unknown>>(new Map())

/** The uploads under way, by the track whose card shows them. */
export function useUploadingBuildsByTrack<Upload>() {
  const [data, setUploads] = useAtom(uploadsAtom as PrimitiveAtom<ReadonlyMap<string, Upload>>)
  const addNewUploadingBuild = useCallback(
    (trackId: string, upload: Upload) => setUploads((uploads) => new Map(uploads).set(trackId, upload)),
    [setUploads],
  )
  const removeUploadingBuild = useCallback(
    (trackId: string) => setUploads((uploads) => new Map([...uploads].filter(([id]) => id !== trackId))),
    [setUploads],
  )
  return { data, addNewUploadingBuild, removeUploadingBuild }
}

const keptJoinedChannelToggle = keptHere('show_joined_channel_key', boolean, true)
const isShowJoinedChannelAtom = atomWithLazy(keptJoinedChannelToggle.get)

/** Whether the member finds the channels that they follow already among those that they could join. */
function useJoinedChannelToggle() {
  const [isShowJoinedChannel, setIsShown] = useAtom(isShowJoinedChannelAtom)
  const onChangeIsShowJoinedChannel = useCallback(
    () =>
      setIsShown((wasShown) => {
        keptJoinedChannelToggle.set(!wasShown)
        return !wasShown
      }),
    [setIsShown],
  )
  return { isShowJoinedChannel, onChangeIsShowJoinedChannel }
}

const usePlatforms = cachedQuery('platforms', everyPage(once(fetchPlatformList)), { freshForMs: Infinity })

const noPlatforms: NonNullable<ReturnType<typeof usePlatforms>['data']> = []

/** For the screens of the signed-in frame. Lists load by themselves; `fetchData` is for whoever has changed them. */
export function useChannelManagement<Upload = unknown>() {
  const subscribedChannelByType = useSubscribedChannels()
  const platforms = usePlatforms({ namespace: useMember().namespace })
  const [isCreateChannelModalOpen, setIsCreateChannelModalOpen] = useAtom(isCreateChannelModalOpenAtom)
  const [isUnableToMoveChannel, setIsUnableToMoveChannel] = useAtom(refusalAtom)

  const { distribution, playtest, archived } = subscribedChannelByType.data
  const hasRoom = (channels: readonly unknown[]) => channels.length < CHANNEL_PER_TYPE_LIMIT
  return {
    subscribedChannelByType,
    subscribedChannelPermission: {
      isAllowedToCreateDistribution: hasRoom(distribution),
      isAllowedToCreatePlaytest: hasRoom(playtest),
      isAllowedToArchive: hasRoom(archived),
    },
    platforms: {
      data: platforms.data ?? noPlatforms,
      error: platforms.error,
      isFetching: platforms.isFetching,
    },
    isCreateChannelModalOpen,
    setIsCreateChannelModalOpen,
    isUnableToMoveChannel,
    setIsUnableToMoveChannel,
    uploadingBuildsByTrack: useUploadingBuildsByTrack<Upload>(),
    ...useJoinedChannelToggle(),
  }
}

import { useChannelLimits, useChannelRefusal } from './channel-limits.ts'
import { useCreateChannelModal, useJoinedChannelToggle } from './channel-choices.ts'
import { usePlatforms } from './platforms.ts'
import { useSubscribedChannels } from './subscribed-channels.ts'
import { useUploadingBuildsByTrack } from './uploading-builds.ts'

/** All of it at once, and drawn again with each of it: a screen takes the one hook that it needs. */
export function useChannelManagement<Upload = unknown>() {
  const { hasRoom } = useChannelLimits()
  const [isCreateChannelModalOpen, setIsCreateChannelModalOpen] = useCreateChannelModal()
  const [isUnableToMoveChannel, setIsUnableToMoveChannel] = useChannelRefusal()
  return {
    subscribedChannelByType: useSubscribedChannels(),
    subscribedChannelPermission: {
      isAllowedToCreateDistribution: hasRoom('distribution'),
      isAllowedToCreatePlaytest: hasRoom('playtest'),
      isAllowedToArchive: hasRoom('archived'),
    },
    platforms: usePlatforms(),
    isCreateChannelModalOpen,
    setIsCreateChannelModalOpen,
    isUnableToMoveChannel,
    setIsUnableToMoveChannel,
    uploadingBuildsByTrack: useUploadingBuildsByTrack<Upload>(),
    ...useJoinedChannelToggle(),
  }
}

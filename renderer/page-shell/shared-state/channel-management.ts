import { useChannelLimits, useChannelRefusal } from './channel-limits.ts'
import { useCreateChannelModal, useJoinedChannelToggle } from './channel-choices.ts'
import { usePlatforms } from './platforms.ts'
import { useSubscribedChannels } from './subscribed-channels.ts'
import { useUploadingBuildsByTrack } from './uploading-builds.ts'

/**
 * Combines all hooks of this folder that concern channels. It re-renders on each change of any of them, so screens use
 * the single hook that they need.
 */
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

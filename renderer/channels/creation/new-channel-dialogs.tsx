import { useEffect, useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import type { GameKey } from '../../foundation/backend/backend.ts'
import { useHomeFeatureFlags } from '../../page-shell/data/tenant.ts'
import { useCreateChannelModal } from '../../page-shell/shared-state/channel-choices.ts'
import { SidebarAssignAccessDialog } from '../sharing/assign-access-dialog.tsx'
import { ChannelShareDialog } from '../sharing/share-dialog.tsx'
import { useOpenChannel } from '../use-membership.ts'
import { CreateDistributionChannelDialog } from './create-channel-dialog.tsx'
import { UnableToMoveChannelDialog } from './refusal-dialog.tsx'

/**
 * Creates a channel, then offers to give others access to it if it is private or shared. Any page can open these
 * dialogs.
 */
export function NewChannelDialogs(game: GameKey) {
  const [isCreateChannelModalOpen, setIsCreateChannelModalOpen] = useCreateChannelModal()
  const [newChannel, setNewChannel] = useState<ChannelDetail | null>(null)
  const openChannel = useOpenChannel()
  // A link may lead to another game, and the channel was meant for this one.
  useEffect(() => () => setIsCreateChannelModalOpen(false), [setIsCreateChannelModalOpen])
  return (
    <>
      {isCreateChannelModalOpen && (
        <CreateDistributionChannelDialog
          {...game}
          onClose={() => setIsCreateChannelModalOpen(false)}
          onSubmit={(channel) => {
            setNewChannel(channel)
            openChannel(channel)
          }}
        />
      )}
      {newChannel && (
        <AccessToNewChannel
          channel={newChannel}
          namespace={game.namespace}
          onClose={() => {
            setNewChannel(null)
            openChannel(newChannel)
          }}
        />
      )}
      <UnableToMoveChannelDialog />
    </>
  )
}

interface AccessToNewChannelProps {
  channel: ChannelDetail
  namespace: string
  onClose(): void
}

function AccessToNewChannel(props: AccessToNewChannelProps) {
  const { channel } = props
  const hasConnect = useHomeFeatureFlags().studio.kelvo_connect === true
  if (hasConnect) return channel.external_share && <ChannelShareDialog {...props} />
  return !channel.public && <SidebarAssignAccessDialog {...props} />
}

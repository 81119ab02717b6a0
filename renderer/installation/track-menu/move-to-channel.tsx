import { useState } from 'react'

import type { Channel } from '../../../shared/api/channels/records.ts'
import { useMoveToChannel } from '../../page-shell/data/tracks.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog } from '../../widgets/screen/screen.ts'
import type { TrackDialogProps } from '../jobs/track-dialog.tsx'
import { ChannelSelect } from './channel-select.tsx'
import { useTrackChangeEnding } from './track-change.ts'

export function MoveToChannelDialog(props: TrackDialogProps) {
  const { track, installation, onClose } = props
  const [target, setTarget] = useState<Channel | null>(null)
  const { mutate, isLoading } = useMoveToChannel()
  const ending = useTrackChangeEnding(props)
  const { namespace, game } = installation.gameInfo

  const move = ({ id: to }: Channel) =>
    void mutate(
      { namespace, gameId: game.id, track, to },
      ending(t('AppComponent.moveToChannel.toast.success', { track: track.name })),
    )

  return (
    <FormDialog
      title={t('AppComponent.moveToChannel.title')}
      action={t('common.move')}
      onAction={target ? () => move(target) : undefined}
      isBusy={isLoading}
      canLeaveWork
      onClose={onClose}
    >
      <ChannelSelect
        label={t('AppComponent.moveToChannel.input.channelName')}
        placeholder={t('AppComponent.moveToChannel.placeholder')}
        except={track.channel_id}
        value={target}
        onChange={setTarget}
      />
    </FormDialog>
  )
}

import { useState } from 'react'

import type { Channel } from '../../../shared/api/channels/records.ts'
import type { Track } from '../../../shared/api/tracks/records.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { PlatformSymbol } from '../../foundation/platforms/platforms.ts'
import { useCopyHead, useTrackList } from '../../page-shell/data/tracks.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog, SelectInput } from '../../widgets/screen/screen.ts'
import type { TrackDialogProps } from '../jobs/track-dialog.tsx'
import { ChannelSelect } from './channel-select.tsx'
import { useTrackChangeEnding } from './track-change.ts'
import styles from './track-menu.module.css'
import { usePlatformOf } from './use-platform-of.ts'

const FIRST_PAGE = { limit: 20, offset: 0 }

/** Makes the track's head the head of another track as well. */
export function CopyHeadToOtherDialog(props: TrackDialogProps) {
  const { track, installation, onClose } = props
  const [channel, setChannel] = useState<Channel | null>(null)
  const [target, setTarget] = useState<Track | null>(null)
  const tracks = useTrackList()
  const { mutate, isLoading } = useCopyHead()
  const ending = useTrackChangeEnding(props)
  const notify = useNotify()
  const { namespace, game } = installation.gameInfo
  const platform = usePlatformOf(track)

  function chooseChannel(chosen: Channel | null) {
    setChannel(chosen)
    setTarget(null)
    if (!chosen) return
    const question = { namespace, gameId: game.id, channelId: chosen.id, ...FIRST_PAGE }
    void tracks.fetchData(question, { onError: notify.failure })
  }

  function copy(to: Track, { name: channelName }: Channel) {
    const names = { trackName: track.name, trackNameCopy: to.name, channelName }
    void mutate(
      { namespace, gameId: game.id, track, target: to },
      ending(t('AppComponent.copyHeadToOther.toast.success', names)),
    )
  }

  const offered = channel ? (tracks.data?.data ?? []) : []
  const toOption = (row: Track) => ({ value: row.id, label: row.name, track: row })
  return (
    <FormDialog
      title={t('AppComponent.copyHeadToOther.title')}
      action={t('common.copy')}
      onAction={target && channel ? () => copy(target, channel) : undefined}
      isBusy={isLoading}
      onClose={onClose}
    >
      <ChannelSelect
        label={t('AppComponent.copyHeadToOther.channelLabel')}
        placeholder={t('AppComponent.copyHeadToOther.channelName.placeholder')}
        value={channel}
        onChange={chooseChannel}
      />
      <SelectInput
        label={t('AppComponent.copyHeadToOther.trackName')}
        required
        isClearable
        disabled={!channel}
        isLoading={tracks.isFetching}
        placeholder={t('AppComponent.copyHeadToOther.trackName.placeholder')}
        options={offered
          .filter(({ id, platform_id }) => platform_id === track.platform_id && id !== track.id)
          .map(toOption)}
        formatOptionLabel={({ label }) => (
          <span className={styles.option}>
            {platform && <PlatformSymbol platform={platform.platformName} size={16} />}
            {label}
          </span>
        )}
        value={target && toOption(target)}
        onChange={(option) => setTarget(option && 'track' in option ? option.track : null)}
      />
    </FormDialog>
  )
}

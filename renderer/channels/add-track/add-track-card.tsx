import { use } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { EmptyDataIcon } from '../../icons/app/app-icons.ts'
import { PlusIcon } from '../../icons/core/core-icons.ts'
import { DropTargets, GameInstallationCard } from '../../installation/installation.ts'
import { t } from '../../texts/texts.ts'
import { Button, ButtonVariant } from '../../widgets/screen/screen.ts'
import { NewTrackUpload } from '../places/places.ts'
import styles from './add-track.module.css'

interface AddTrackCardProps {
  channel: ChannelDetail
  onClick(): void
}

/** The last card of a channel, with which members add a track. */
export const AddTrackCard = ({ channel, onClick }: AddTrackCardProps) => (
  <GameInstallationCard className={styles.card} dragAndDropUpload={use(DropTargets)(null)}>
    <EmptyDataIcon />
    <Button
      buttonVariant={ButtonVariant.secondary}
      icon={<PlusIcon size={16} />}
      clickData={CLICK_DATA_EVENTS.CHANNELS_DISTRIBUTION_ADD_TRACK_BUTTON}
      onClick={onClick}
    >
      {t('AppComponent.distribution.addTrack')}
    </Button>
    <NewTrackUpload channel={channel} />
  </GameInstallationCard>
)

/*
 * Shows the switch that keeps a channel's builds from automatic deletion and, for a channel with a
 * schedule, the details of its repeated playtest. A click puts the new position into local state
 * at once and sends the edit. Either answer drops that local value, and the channel record decides
 * the position again.
 */
import { useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { t } from '../../texts/texts.ts'
import { Switch } from '../../widgets/screen/screen.ts'
import { useEditChannel } from '../use-edit-channel.ts'
import { ScheduledPlaytestDetail } from './recurring-event.tsx'
import { Section } from './section.tsx'
import styles from './settings.module.css'

/** What the backend does with the channel's builds on its own: deleting old ones, and repeated playtests. */
export function ChannelSettingTab({ channel, onClose }: { channel: ChannelDetail; onClose(): void }) {
  // Only set while saving. After that the record counts, since a colleague may change the switch as well.
  const [wanted, setWanted] = useState<boolean | null>(null)
  // Only null falls back to the record. With true in the record and false in wanted, the switch
  // already shows off while the edit is running.
  const isKept = wanted ?? channel.disable_auto_deletion
  const { edit, isLoading } = useEditChannel()
  const notify = useNotify()

  function toggle() {
    // Ignores clicks during a save. With two edits under way, the answer to the first would clear
    // the position wanted by the second.
    if (isLoading) return
    const next = !isKept
    // Fixed before the edit starts, so both notifications name the direction of this click: from
    // off to on gives "enable".
    const words = { status: next ? 'enable' : 'disable', channel: channel.name }
    setWanted(next)
    edit(
      channel,
      { begun: { disable_auto_deletion: isKept }, wanted: { disable_auto_deletion: next } },
      {
        onSuccess() {
          notify.success(t('AppComponent.antiAutoDeletionPerChannel.toast.success', words))
          setWanted(null)
        },
        // Clearing the wanted value is what moves the switch back to the position in the record
        // after a failure.
        onError() {
          notify.warn(t('AppComponent.antiAutoDeletionPerChannel.toast.failed', words))
          setWanted(null)
        },
      },
    )
  }
  return (
    <>
      <Section title={t('AppComponent.channelSetting.setting.disableAutoDelete')}>
        <div className={styles.line}>
          {t('AppComponent.channelSetting.setting.antiAutoDeletionInfo')}
          <Switch
            aria-label={t('AppComponent.channelSetting.setting.disableAutoDelete')}
            checked={isKept}
            onChange={toggle}
            {...(channel.type === 'distribution' && {
              clickData:
                CLICK_DATA_EVENTS.CHANNELS_DISTRIBUTION_CHANNEL_SETTINGS_BUTTON_SETTINGS_TAB_DISABLE_AUTO_DELETE,
            })}
          />
        </div>
      </Section>
      {channel.schedule_id && (
        <ScheduledPlaytestDetail channel={channel} scheduleId={channel.schedule_id} onClose={onClose} />
      )}
    </>
  )
}

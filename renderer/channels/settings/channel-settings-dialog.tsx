import { isAdminUser } from '../../foundation/roles/roles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { t } from '../../texts/texts.ts'
import { Dialog, DialogBody, DialogHeader, Tabs } from '../../widgets/screen/screen.ts'
import { countAccess } from '../count-access.ts'
import { AccessTab } from './access-tab.tsx'
import { AboutTab } from './about-tab.tsx'
import type { AboutTabProps } from './about-tab.tsx'
import { ChannelSettingTab } from './setting-tab.tsx'
import styles from './settings.module.css'

/** The settings of a channel: its details, its access and what the backend does with its builds. */
export function ChannelSettingsDialog(props: AboutTabProps) {
  const { channel, onClose } = props
  const { user } = useMember()
  const isManager = isAdminUser(user.roles) || channel.created_by === user.userId
  const isAccessShown = !channel.public && !channel.archived && isManager
  const [about, settings] =
    channel.type === 'distribution'
      ? [
          CLICK_DATA_EVENTS.CHANNELS_DISTRIBUTION_CHANNEL_SETTINGS_BUTTON_ABOUT_TAB,
          CLICK_DATA_EVENTS.CHANNELS_DISTRIBUTION_CHANNEL_SETTINGS_BUTTON_SETTINGS_TAB,
        ]
      : [
          CLICK_DATA_EVENTS.CHANNELS_PLAYTEST_CHANNEL_SETTINGS_BUTTON_ABOUT_TAB,
          CLICK_DATA_EVENTS.CHANNELS_PLAYTEST_CHANNEL_SETTINGS_BUTTON_SETTINGS_TAB,
        ]
  return (
    <Dialog
      className={styles.dialog}
      dialogHeader={<DialogHeader title={t('AppComponent.channelSettings')} onClose={onClose} />}
      dialogBody={
        <DialogBody className={styles.body}>
          <Tabs
            className={styles.tabs}
            tabContentContainerClassName={styles.content}
            tabs={[
              {
                id: 'about',
                title: t('AppComponent.channelSetting.about'),
                gaClickData: about,
                content: <AboutTab {...props} />,
              },
              {
                id: 'access',
                isHideTab: !isAccessShown,
                title: t('AppComponent.channelSetting.access', {
                  channelViewerCount: `(${countAccess(channel)})`,
                }),
                gaClickData: CLICK_DATA_EVENTS.CHANNELS_DISTRIBUTION_CHANNEL_SETTINGS_BUTTON_ACCESS_TAB,
                content: <AccessTab channel={channel} />,
              },
              {
                id: 'settings',
                title: t('AppComponent.channelSetting.settings'),
                gaClickData: settings,
                content: <ChannelSettingTab channel={channel} onClose={onClose} />,
              },
            ]}
          />
        </DialogBody>
      }
    />
  )
}

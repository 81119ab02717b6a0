import clsx from 'clsx'
import { useState } from 'react'
import type { ComponentType, ReactNode } from 'react'

import { useDialogTitleId } from '../foundation/overlay/overlay.ts'
import { useAppSettings } from '../foundation/state/state.ts'
import { CloseIcon } from '../icons/app/app-icons.ts'
import {
  AiAppsIcon,
  BoxArrowDownIcon,
  InfoCircleIcon,
  PuzzlePieceIcon,
  SlidersIcon,
} from '../icons/core/core-icons.ts'
import { useHomeFeatureFlags } from '../page-shell/data/tenant.ts'
import { useSelfUpdateWorker } from '../page-shell/self-update/self-update-worker.ts'
import { t } from '../texts/texts.ts'
import { Button, CorelibTooltip, Dialog, LoadingState } from '../widgets/screen/screen.ts'
import { AboutSetting, findOffer } from './about-tab.tsx'
import { AIAssistantSetting } from './assistant/assistant-tab.tsx'
import { DownloadSetting } from './downloads/download-tab.tsx'
import { GeneralSetting } from './general/general-tab.tsx'
import type { TabProps } from './save-settings.ts'
import styles from './settings.module.css'
import { SmartBuildSetting } from './smart-builds/smart-build-tab.tsx'

interface Tab {
  name: string
  icon: ReactNode
  Content: ComponentType<TabProps>
}

const general: Tab = {
  name: t('Setting.sidebar.general'),
  icon: <SlidersIcon size={16} />,
  Content: GeneralSetting,
}
const downloads: Tab = {
  name: t('Setting.sidebar.downloads'),
  icon: <BoxArrowDownIcon size={16} />,
  Content: DownloadSetting,
}
const smartBuilds: Tab = {
  name: t('Setting.sidebar.smartbuilds'),
  icon: <PuzzlePieceIcon size={16} />,
  Content: SmartBuildSetting,
}
const assistant: Tab = {
  name: t('Setting.sidebar.aiassistant'),
  icon: <AiAppsIcon size={16} />,
  Content: AIAssistantSetting,
}
const about: Tab = {
  name: t('Setting.sidebar.about'),
  icon: <InfoCircleIcon size={16} />,
  Content: AboutSetting,
}

/** The settings of the hub on this machine. */
export function SettingDialog({ onClose }: { onClose(): void }) {
  const settings = useAppSettings()
  const hasAssistant = useHomeFeatureFlags().own.kelvo_ai_assistant
  const [open, setOpen] = useState(general)
  return (
    <Dialog
      className={styles.dialog}
      dialogBody={
        <>
          <Sidebar
            tabs={[general, downloads, smartBuilds, ...(hasAssistant ? [assistant] : []), about]}
            open={open}
            onOpen={setOpen}
            // With automatic updates, other parts of the hub already announce a new version.
            updated={settings?.enableHubAutoUpdate === false ? about : null}
          />
          <div className={styles.tab}>
            <header className={styles.head}>
              <h2>{open.name}</h2>
              <Button
                buttonVariant="text"
                icon={<CloseIcon size={20} />}
                title={t('common.close')}
                onClick={onClose}
              />
            </header>
            <div key={open.name} className={styles.content}>
              {settings ? <open.Content settings={settings} /> : <LoadingState />}
            </div>
          </div>
        </>
      }
    />
  )
}

interface SidebarProps {
  tabs: readonly Tab[]
  open: Tab
  onOpen(tab: Tab): void
  /** The tab that is marked when an update is ready to install. */
  updated: Tab | null
}

function Sidebar({ tabs, open, onOpen, updated }: SidebarProps) {
  const hasUpdate = findOffer(useSelfUpdateWorker()) !== null
  return (
    <nav aria-labelledby={useDialogTitleId()} className={styles.sidebar}>
      <h2 id={useDialogTitleId()}>{t('Setting.title')}</h2>
      {tabs.map((tab) => (
        <button
          key={tab.name}
          type="button"
          aria-current={tab === open}
          className={clsx(styles.entry, tab === open && styles.isOpen)}
          onClick={() => onOpen(tab)}
        >
          {tab.icon}
          {tab.name}
          {tab === updated && hasUpdate && <UpdateSign />}
        </button>
      ))}
    </nav>
  )
}

function UpdateSign() {
  const text = t('setting.hubUpdateAvailable.tooltipWarning')
  return (
    <CorelibTooltip id="hubUpdateAvailable" place="right" content={text} parentClassName={styles.updateSign}>
      <span role="img" aria-label={text} />
    </CorelibTooltip>
  )
}

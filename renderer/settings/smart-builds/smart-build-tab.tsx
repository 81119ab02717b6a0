import { useState } from 'react'

import { convertBytes } from '../../../shared/text/sizes.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  FormDialog,
  InfoTooltipIcon,
  SettingRow,
  ThreeDotsLoading,
  WaitingDialog,
} from '../../widgets/screen/screen.ts'
import { FolderPicker } from '../folder-field.tsx'
import { useSaveSettings } from '../save-settings.ts'
import type { TabProps } from '../save-settings.ts'
import { Choices } from '../setting-controls.tsx'
import settingStyles from '../settings.module.css'
import { SmartBuildRunning } from '../smart-build-running.tsx'
import { CacheLimit } from './cache-limit.tsx'
import styles from './smart-builds.module.css'
import { useSmartBuildCache } from './use-smart-build-cache.ts'

const priorities = [
  { value: 'low', label: t('setting.sbDownloadPriority.low') },
  { value: 'medium', label: t('setting.sbDownloadPriority.medium') },
  { value: 'high', label: t('setting.sbDownloadPriority.high') },
] as const

export function SmartBuildSetting({ settings }: TabProps) {
  const { folder, bytes, isBusy, work, move, clear } = useSmartBuildCache()
  const { save } = useSaveSettings()
  return (
    <>
      <SettingRow
        title={
          <>
            {t('setting.localCacheDirectory.title')}
            {isBusy && <SmartBuildRunning />}
          </>
        }
        description={t('setting.localCacheDirectorySmartBuild.info')}
      >
        <FolderPicker folder={folder} disabled={isBusy || folder === null} onPick={move} />
      </SettingRow>
      <SettingRow
        title={t('setting.cacheStorageManagement.title')}
        control={<CacheSize bytes={bytes} isBusy={isBusy} onClear={clear} />}
      >
        <CacheLimit stored={settings.smartBuildSchedulePurgeManagement} />
      </SettingRow>
      <SettingRow
        title={t('setting.sbDownloadPriority.title')}
        description={t('setting.sbDownloadPriority.info')}
      >
        <Choices
          name={t('setting.sbDownloadPriority.title')}
          options={priorities}
          chosen={settings.smartBuildDownloadPriority}
          onChoose={(smartBuildDownloadPriority) => save({ smartBuildDownloadPriority })}
        />
      </SettingRow>
      {work === 'moving' && (
        <WaitingDialog
          title={t('setting.smartBuildLocalCache.movingFiles')}
          message={t('setting.smartBuildLocalCache.pleaseWait')}
        />
      )}
      {work === 'clearing' && (
        <WaitingDialog
          title={t('localCacheDirectorySmartbuild.clearingCache')}
          message={t('localCacheDirectorySmartbuild.pleaseWait')}
        />
      )}
    </>
  )
}

interface CacheSizeProps {
  bytes: number | null
  isBusy: boolean
  onClear(): void
}

function CacheSize({ bytes, isBusy, onClear }: CacheSizeProps) {
  const [isAsking, setIsAsking] = useState(false)
  return (
    <>
      {isBusy ? (
        <span className={settingStyles.side}>
          {t('setting.localCacheSmartBuild.processing')}
          <InfoTooltipIcon
            tooltipId="smartBuildProcessing"
            content={t('setting.localCacheSmartBuild.processingTooltip')}
            size={16}
            color={styles.help}
          />
        </span>
      ) : (
        <span className={styles.used}>
          {t('setting.localCacheSmartBuild.currentStorageSize')}{' '}
          {bytes === null ? (
            <ThreeDotsLoading loadingSize="sm" />
          ) : (
            <b>{convertBytes({ bytes }).gigaBytes} GB</b>
          )}
        </span>
      )}
      <Button buttonVariant="secondary" disabled={isBusy} onClick={() => setIsAsking(true)}>
        {t('setting.localCacheSmartBuild.clearButton')}
      </Button>
      {isAsking && (
        <FormDialog
          isQuestion
          isDestructive
          title={t('Setting.clearCacheTitle')}
          action={t('Setting.clearCacheTitle')}
          onAction={() => {
            setIsAsking(false)
            onClear()
          }}
          onClose={() => setIsAsking(false)}
        >
          {t('Setting.deleteDialogTitle')}
        </FormDialog>
      )}
    </>
  )
}

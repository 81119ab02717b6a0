import clsx from 'clsx'

import { buildSettings } from '../../shared/build-settings.ts'
import { useAppVars } from '../foundation/bridge/app-vars.ts'
import { useTask } from '../foundation/hooks/hooks.ts'
import { reportTo } from '../foundation/logging/page-logger.ts'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { selfUpdaterProxy } from '../foundation/proxies/proxies.ts'
import { NotificationSuccessIcon, UpdateIcon } from '../icons/app/app-icons.ts'
import type { HubUpdate } from '../page-shell/self-update/hub-update.ts'
import { useSelfUpdateWorker } from '../page-shell/self-update/self-update-worker.ts'
import { RichText, t } from '../texts/texts.ts'
import { Button, ExternalLink, SettingRow, Spinner } from '../widgets/screen/screen.ts'
import styles from './settings.module.css'

const RELEASE_NOTES_DOCUMENTATION = buildSettings.links.releaseNotes

/** The version that is downloaded and ready to install, or null. */
export const findOffer = ({ phase, version }: HubUpdate): string | null =>
  phase === 'downloaded' ? version : null

export function AboutSetting() {
  const { APP_VERSION } = useAppVars().vars
  return (
    <>
      <SettingRow
        title={t('Setting.currentAppVersion.title')}
        control={<span className={styles.version}>{t('Setting.versions', { version: APP_VERSION })}</span>}
      >
        {RELEASE_NOTES_DOCUMENTATION && (
          <ExternalLink
            isExternal
            to={RELEASE_NOTES_DOCUMENTATION}
            className={clsx(styles.link, styles.belowVersion)}
          >
            {t('Setting.releaseNote')}
          </ExternalLink>
        )}
      </SettingRow>
      <SettingRow title={t('Setting.appUpdates.title')} control={<UpdateState />} />
    </>
  )
}

function UpdateState() {
  const update = useSelfUpdateWorker()
  const offer = findOffer(update)
  const isDownloading = update.phase === 'downloading'
  // This comes first, because a failed installation can be tried again.
  if (offer) return <SelfUpdateAvailable version={offer} />
  const hasNotice = isDownloading || update.version === null || update.error !== null
  return hasNotice && <UpToDateNotice isDownloading={isDownloading} />
}

function SelfUpdateAvailable({ version }: { version: string }) {
  const notify = useNotify()
  const { isBusy: isInstalling, run } = useTask()
  /** Quits the hub, unless the installer can't be started. */
  async function install() {
    const failure = await selfUpdaterProxy.quitAndInstall().catch((error: unknown) => error)
    if (!failure) return
    reportTo('[settings] / checkForUpdate')(failure)
    notify.warn('The update could not be installed')
  }
  return (
    <>
      <span className={styles.side}>
        <UpdateIcon size={16} />
        <span>
          <RichText i18nKey="Setting.update.title" values={{ version }} />
        </span>
      </span>
      <Button buttonVariant="secondary" isLoading={isInstalling} onClick={() => run(install)}>
        {t('Setting.update.button')}
      </Button>
    </>
  )
}

const UpToDateNotice = ({ isDownloading }: { isDownloading: boolean }) => (
  <span className={styles.side}>
    {isDownloading ? <Spinner size="sm" /> : <NotificationSuccessIcon size={14} />}
    {isDownloading ? t('Setting.downloadingUpdate') : t('Setting.uptoDate.title')}
  </span>
)

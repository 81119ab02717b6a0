import { useState } from 'react'

import { useTask } from '../../foundation/hooks/hooks.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { TOS_URL } from '../../foundation/vocabulary/constants.ts'
import { Wordmark } from '../../page-shell/wordmark.tsx'
import { RichText, t } from '../../texts/texts.ts'
import { Button, Checkbox } from '../../widgets/screen/screen.ts'
import { FolderField } from '../folder-field.tsx'
import { SmartBuildRunning } from '../smart-build-running.tsx'
import { keepFolders, useFirstFolders } from './first-folders.ts'
import styles from './first-start.module.css'

/** Asks for the folders of builds and of the smart-build cache, and for consent to the terms of service. */
export function UpdateDefaultDownloadDir(props: { setDefaultDownloadDirUpdated(): Promise<boolean> }) {
  const { folders, change } = useFirstFolders()
  const notify = useNotify()
  const [hasAgreed, setHasAgreed] = useState(false)
  const { isBusy: isCompleting, run } = useTask()

  async function complete() {
    const isComplete = (await keepFolders(folders)) && (await props.setDefaultDownloadDirUpdated())
    if (!isComplete) notify.warn('The folders could not be saved')
  }

  return (
    <div className={styles.window}>
      <header className={styles.head}>
        <h1>
          <Wordmark />
        </h1>
      </header>
      <main className={styles.body}>
        <FolderField
          label={t('updateDefaultDownloadDir.defaultGameInstallationDirectory.title')}
          folder={folders.builds}
          onPick={(builds) => change({ builds })}
        />
        <FolderField
          label={
            <span className={styles.name}>
              {t('updateDefaultDownloadDir.defaultSBLocalCacheDirectory.title')}
              {folders.isSmartBuildRunning && <SmartBuildRunning />}
            </span>
          }
          folder={folders.smartBuildCache}
          disabled={folders.isSmartBuildRunning || folders.smartBuildCache === null}
          onPick={(smartBuildCache) => change({ smartBuildCache })}
        />
        <footer className={styles.foot}>
          <Checkbox checked={hasAgreed} onChange={setHasAgreed} label={<TermsOfService />} />
          <Button
            fixed
            disabled={!hasAgreed || folders.builds === null}
            isLoading={isCompleting}
            onClick={() => run(complete)}
          >
            {t('updateDefaultDownloadDir.completeSetup')}
          </Button>
        </footer>
      </main>
    </div>
  )
}

const TermsOfService = () => (
  <RichText
    i18nKey="updateDefaultDownloadDir.tosLabel"
    components={{
      2: (
        <a
          href={TOS_URL}
          target="_blank"
          rel="noreferrer"
          className={styles.link}
          // The link is part of the checkbox's label, and opening it must not tick the checkbox.
          onClick={(event) => event.stopPropagation()}
        />
      ),
    }}
  />
)

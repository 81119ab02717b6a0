import { useState } from 'react'

import { buildSettings } from '../../../../shared/build-settings.ts'
import { t } from '../../../texts/texts.ts'
import { Button } from '../button.tsx'
import { Dialog, DialogBody, DialogFooter, DialogHeader } from './dialog.tsx'
import { ThreeDotsLoading } from '../waiting/three-dots-loading.tsx'
import styles from './whats-new.module.css'

/** Shows the release notes from the maker's website. */
export function WhatsNewDialog({ onClose }: { onClose(): void }) {
  const [isLoaded, setIsLoaded] = useState(false)
  return (
    <Dialog
      isWebStyle
      className={styles.dialog}
      dialogHeader={<DialogHeader title={t('whatsNew.dialog.title')} onClose={onClose} />}
      dialogBody={
        <DialogBody className={styles.body}>
          {!isLoaded && <ThreeDotsLoading />}
          {/* An external page: it may run its own scripts, but has no access to the hub or its storage. */}
          <iframe
            title={t('whatsNew.dialog.title')}
            src={buildSettings.links.releaseNotes}
            sandbox="allow-scripts allow-popups"
            referrerPolicy="no-referrer"
            className={isLoaded ? styles.page : styles.loadingPage}
            onLoad={() => setIsLoaded(true)}
          />
        </DialogBody>
      }
      dialogFooter={
        <DialogFooter>
          <Button fixed onClick={() => onClose()}>
            {t('whatsNew.dialog.close')}
          </Button>
        </DialogFooter>
      }
    />
  )
}

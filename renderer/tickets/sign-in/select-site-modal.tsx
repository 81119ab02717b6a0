/*
 * Asks which of the given sites to use and hands the chosen one to onContinue. The choice is held
 * here until the button is pressed; saving it is left to the caller, which reports progress
 * through isLoading.
 */
import { useState } from 'react'

import type { Resource } from '../../../shared/api/linked-accounts/records.ts'
import { t } from '../../texts/texts.ts'
import { Button, Dialog, DialogBody, DialogHeader, Select } from '../../widgets/screen/screen.ts'
import styles from './sign-in.module.css'

interface SelectAtlassianSiteModalProps {
  accessibleResources: readonly Resource[]
  onContinue(site: Resource): void
  isLoading?: boolean
}

/** Lets the member choose one of several sites. The dialog can't be closed without a choice. */
export function SelectAtlassianSiteModal(props: SelectAtlassianSiteModalProps) {
  const { accessibleResources: sites, onContinue, isLoading = false } = props
  // The first site is chosen from the start, so pressing the button at once is a valid answer.
  // With an empty list this is undefined, the button stays disabled and onContinue isn't called.
  const [site, setSite] = useState(sites[0])
  return (
    <Dialog
      className="selectAtlassianSiteModal"
      dialogHeader={<DialogHeader title={t('selectAtlassianSiteModal.title')} />}
      dialogBody={
        <DialogBody>
          <p>{t('selectAtlassianSiteModal.description')}</p>
          <div className={styles.row}>
            <Select
              name={t('selectAtlassianSiteModal.title')}
              className={styles.site}
              disabled={isLoading}
              options={sites.map(({ id, name, url }) => ({ value: id, label: name || url }))}
              value={site?.id}
              onChange={(chosen) => setSite(sites.find(({ id }) => id === chosen))}
            />
            <Button fixed disabled={!site} isLoading={isLoading} onClick={() => site && onContinue(site)}>
              {t('common.continue')}
            </Button>
          </div>
        </DialogBody>
      }
    />
  )
}

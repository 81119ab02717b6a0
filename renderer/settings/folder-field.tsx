import clsx from 'clsx'
import { useId } from 'react'
import type { ReactNode } from 'react'

import { reportTo } from '../foundation/logging/page-logger.ts'
import { electronDialogBridgeProxy } from '../foundation/proxies/proxies.ts'
import { FolderIcon } from '../icons/core/core-icons.ts'
import { t } from '../texts/texts.ts'
import { Button, InputGroup, InputGroupStyles } from '../widgets/screen/screen.ts'
import styles from './folder-field.module.css'

interface FolderPickerProps {
  /** Null until it is known. */
  folder: string | null
  disabled?: boolean
  isLarge?: boolean
  browseText?: string
  /** Not called for the folder that is chosen already. */
  onPick(folder: string): void
}

/** Folders are only picked in the system's own dialog, so that no typing error decides where builds go. */
export function FolderPicker({ folder, disabled, isLarge = false, browseText, onPick }: FolderPickerProps) {
  async function browse() {
    const [picked] =
      (await electronDialogBridgeProxy.showOpenDialogSync({
        properties: ['openDirectory'],
        ...(folder && { defaultPath: folder }),
      })) ?? []
    if (picked && picked !== folder) onPick(picked)
  }
  return (
    <div className={styles.row}>
      <InputGroup className={clsx(isLarge && InputGroupStyles.height36px, styles.folder)}>
        <FolderIcon size={16} />
        <span className={clsx(styles.path, folder === null && styles.unknown)}>{folder ?? 'none'}</span>
      </InputGroup>
      <Button
        buttonVariant="secondary"
        buttonSize={isLarge ? 'large' : 'regular'}
        disabled={disabled}
        onClick={() => void browse().catch(reportTo('[settings] / browse'))}
      >
        {browseText ?? t('setting.gameInstallationDirectory.browseButton')}
      </Button>
    </div>
  )
}

/** The same in a form, under its label. */
export function FolderField({ label, ...picker }: FolderPickerProps & { label: ReactNode }) {
  const labelId = useId()
  return (
    <div role="group" aria-labelledby={labelId}>
      <div id={labelId} className={styles.label}>
        {label}
      </div>
      <FolderPicker isLarge {...picker} />
    </div>
  )
}

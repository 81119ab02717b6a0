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
  /** Null until it is loaded. */
  folder: string | null
  disabled?: boolean
  isLarge?: boolean
  browseText?: string
  /** Not called if the member picks the current folder again. */
  onPick(folder: string): void
}

/** Folders can only be picked in the system's dialog, so that a typing error can't create a wrong one. */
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

/** A folder picker with a label, for forms. */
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

import type { ReactNode } from 'react'

import { UICustomizationHelper, useUICustomization } from '../../foundation/customization/customization.tsx'
import { WarningOutlineIcon } from '../../icons/app/app-icons.ts'
import { RichText } from '../../texts/texts.ts'
import { EmptyState } from '../../widgets/screen/screen.ts'
import styles from './missing-tools.module.css'

interface MissingToolsProps {
  /** What is missing on this computer. */
  title: ReactNode
  /** What the member can do about it. Each `<span>` is a paragraph. */
  message: ReactNode
  /** Only if the hub can help. */
  action?: ReactNode
}

/** Shown in place of a platform's devkits if its tools are missing. */
export const MissingTools = ({ message, ...props }: MissingToolsProps) => (
  <EmptyState
    {...props}
    message={<span className={styles.message}>{message}</span>}
    picture={
      <span className={styles.picture}>
        <WarningOutlineIcon size={24} />
      </span>
    }
  />
)

interface InstallToolsProps {
  title: ReactNode
  /** For example "Make sure the tools are installed correctly and then restart …". */
  hint: `${'nintendoSwitch' | 'ps4' | 'ps5' | 'xbox'}Manager.warning.description`
}

/** For tools that the hub looks for only when it starts. */
export function InstallTools({ title, hint }: InstallToolsProps) {
  const desktopAppName = ` ${UICustomizationHelper.renderProductLabel(useUICustomization())}`
  return <MissingTools title={title} message={<RichText i18nKey={hint} values={{ desktopAppName }} />} />
}

import clsx from 'clsx'

import { PasswordInputHideIcon, PasswordInputShowIcon } from '../../../icons/app/app-icons.ts'
import { t } from '../../../texts/texts.ts'
import styles from './input.module.css'

interface PasswordRevealProps {
  isShown: boolean
  onToggle(): void
}

/** The icon at the end of a password field that shows or hides the password. */
export function PasswordReveal({ isShown, onToggle }: PasswordRevealProps) {
  const Icon = isShown ? PasswordInputHideIcon : PasswordInputShowIcon
  return (
    <button
      type="button"
      className={clsx(styles.showBtn, isShown ? styles.hidePassword : styles.showPassword)}
      title={isShown ? t('common.hide') : t('common.show')}
      onClick={onToggle}
    >
      <Icon size={16} />
    </button>
  )
}

import clsx from 'clsx'
import type { ComponentType, MouseEvent } from 'react'

import { ActionAppProxy } from '../../foundation/proxies/frame.ts'
import { CloseIcon } from '../../icons/app/app-icons.ts'
import { MaximizeIcon, MinimizeIcon, MinimizeToTrayIcon, RestoreIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import styles from './frame.module.css'
import { ownWindow, useIsMaximized } from './own-window.ts'

/** The window's buttons, for title bars and top bars. */
export function ActionBar({ className }: { className?: string }) {
  const isMaximized = useIsMaximized()
  return (
    <div className={clsx(styles.titleBarButtons, 'app-region-no-drag', className)}>
      <WindowButton
        title={t('topbar.minimizeToTray')}
        Icon={MinimizeToTrayIcon}
        onClick={ownWindow.minimizeToTray}
      />
      <WindowButton title={t('topbar.minimize')} Icon={MinimizeIcon} onClick={ownWindow.minimize} />
      {isMaximized ? (
        <WindowButton title={t('topbarunmaximize')} Icon={RestoreIcon} onClick={ownWindow.unmaximize} />
      ) : (
        <WindowButton title={t('topbar.maximize')} Icon={MaximizeIcon} onClick={ownWindow.maximize} />
      )}
      <WindowButton
        title={t('topbar.quitApplication')}
        Icon={CloseIcon}
        className={styles.close}
        onClick={() => ActionAppProxy.bridge.quit(null)}
      />
    </div>
  )
}

interface WindowButtonProps {
  title: string
  Icon: ComponentType<{ size?: number }>
  onClick(): unknown
  disabled?: boolean
  className?: string
}

export function WindowButton({ title, Icon, onClick, disabled, className }: WindowButtonProps) {
  function handleClick(event: MouseEvent) {
    event.preventDefault()
    onClick()
  }
  return (
    <button
      type="button"
      title={title}
      disabled={disabled}
      className={clsx(styles.titleBarIcon, 'app-region-no-drag', className)}
      onClick={handleClick}
    >
      <Icon size={16} />
    </button>
  )
}

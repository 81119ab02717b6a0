/*
 * Renders the buttons that control the program's own window. Hiding, minimizing and resizing go to
 * ownWindow, while quitting goes through ActionAppProxy. The maximize button follows the window's
 * events and not its own clicks, so it stays right when the size changes by other means.
 */
import clsx from 'clsx'
import { useSyncExternalStore } from 'react'
import type { ComponentType } from 'react'

import { ActionAppProxy } from '../../../foundation/proxies/proxies.ts'
import { ownWindow } from '../../../foundation/state/state.ts'
import { CloseIcon } from '../../../icons/app/app-icons.ts'
import {
  MaximizeIcon,
  MinimizeIcon,
  MinimizeToTrayIcon,
  RestoreIcon,
} from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'
import { PressButton } from '../../press-button.tsx'
import styles from './frame.module.css'

/**
 * Lives outside the component so that its identity stays the same; useSyncExternalStore would
 * otherwise unsubscribe and subscribe again after each render. The returned function removes both
 * listeners.
 */
function subscribeToSize(onChange: () => void) {
  const stops = [ownWindow.on('maximize', onChange), ownWindow.on('unmaximize', onChange)]
  return () => stops.forEach((stop) => stop())
}

/** Without a tray icon, members could not find a hidden window again. */
const minimizeToTray = () => (ownWindow.hasTray() ? ownWindow.hide() : ownWindow.close())

/** The buttons of the window, for title bars and top bars. */
export function ActionBar({ className }: { className?: string }) {
  // isMaximized serves as the snapshot: React reads it while rendering and again after each event,
  // and renders anew if the boolean has changed.
  const isMaximized = useSyncExternalStore(subscribeToSize, ownWindow.isMaximized)
  return (
    <div className={clsx(styles.titleBarButtons, 'app-region-no-drag', className)}>
      <WindowButton title={t('topbar.minimizeToTray')} Icon={MinimizeToTrayIcon} onClick={minimizeToTray} />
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
        onClick={() => ActionAppProxy.quit()}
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

/**
 * The inner arrow function drops the click event, so functions passed directly, such as
 * ownWindow.minimize, are called without arguments.
 */
export const WindowButton = ({ title, Icon, onClick, disabled, className }: WindowButtonProps) => (
  <PressButton
    title={title}
    disabled={disabled}
    className={clsx(styles.titleBarIcon, 'app-region-no-drag', className)}
    onClick={() => onClick()}
  >
    <Icon size={16} />
  </PressButton>
)

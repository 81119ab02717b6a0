/*
 * Lays out a page below a title bar, in two forms. FrameWithTitleBar shows the product and
 * version, and its ActionBar controls the window directly. FramelessTitleBar shows no title, and
 * its buttons call handlers from the parent. Both put the page into FrameContent, while
 * PreviewSign stands apart and is placed beside a frame.
 */
import type { ReactNode } from 'react'

import {
  UICustomizationHelper,
  useUICustomization,
} from '../../../foundation/customization/customization.tsx'
import { CloseIcon } from '../../../icons/app/app-icons.ts'
import { MinimizeIcon, MinimizeToTrayIcon } from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'
import { ActionBar, WindowButton } from './action-bar.tsx'
import styles from './frame.module.css'

interface WithChildren {
  children?: ReactNode
}

export const Frame = ({ children }: WithChildren) => <div className={styles.frame}>{children}</div>

export const FrameContent = ({ children }: WithChildren) => <div className={styles.content}>{children}</div>

/**
 * The label follows the customization context: version 2 with the override "Comet Hub" reads
 * "Comet Hub v.2".
 */
export function TitleBar({ version }: { version: string }) {
  const label = UICustomizationHelper.renderProductLabel(useUICustomization())
  return (
    <header className={styles.titleBar}>
      <span className={styles.title}>{`${label} v.${version}`}</span>
      <ActionBar />
    </header>
  )
}

interface FrameWithTitleBarProps extends WithChildren {
  /** Without it, there is no title bar. */
  version?: string
}

/**
 * An empty version is falsy, so it hides the bar just as a missing one does, and the window
 * buttons go with it.
 */
export const FrameWithTitleBar = ({ version, children }: FrameWithTitleBarProps) => (
  <Frame>
    {version && <TitleBar version={version} />}
    <FrameContent>{children}</FrameContent>
  </Frame>
)

/** Each handler adds its button, except for those that resize the window. */
export interface TitleBarButtonsProps {
  onMinimizeToTray?(): void
  onMinimize?(): void
  onMaximize?(): void
  onUnmaximize?(): void
  onClose?(): void
  /**
   * Keeps the close button in its place but disabled, whereas leaving out onClose removes it.
   */
  disabledClose?: boolean
}

/** For windows of a fixed size. Accepts all handlers of the page's state, and ignores those that resize. */
export function TitleBarButtonWithoutResize(props: TitleBarButtonsProps) {
  const { onMinimizeToTray, onMinimize, onClose, disabledClose } = props
  // The header is rendered even without handlers, so the bar remains when it has no buttons.
  // Unlike ActionBar, it does not check for a tray; the parent's handler decides what minimizing
  // to the tray does.
  return (
    <header className={styles.titleBar}>
      <div className={styles.titleBarButtons}>
        {onMinimizeToTray && (
          <WindowButton
            title={t('topbar.minimizeToTray')}
            Icon={MinimizeToTrayIcon}
            onClick={onMinimizeToTray}
          />
        )}
        {onMinimize && <WindowButton title={t('topbar.minimize')} Icon={MinimizeIcon} onClick={onMinimize} />}
        {onClose && (
          <WindowButton
            title={t('topbar.quitApplication')}
            Icon={CloseIcon}
            className={styles.close}
            disabled={disabledClose}
            onClick={onClose}
          />
        )}
      </div>
    </header>
  )
}

interface FramelessTitleBarProps extends WithChildren {
  titleBarProps?: TitleBarButtonsProps
}

/**
 * Spreading an undefined titleBarProps adds no props, which leaves a bar without buttons.
 */
export const FramelessTitleBar = ({ titleBarProps, children }: FramelessTitleBarProps) => (
  <div className={styles.frameless}>
    <TitleBarButtonWithoutResize {...titleBarProps} />
    <FrameContent>{children}</FrameContent>
  </div>
)

/** Shown above everything in builds that are not released. */
export const PreviewSign = () => (
  <div className={styles.previewSign} role="img" aria-label="Preview build">
    PREVIEW
  </div>
)

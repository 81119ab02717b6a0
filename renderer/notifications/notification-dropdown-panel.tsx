import { useId, useRef } from 'react'
import type { KeyboardEvent, ReactNode, RefObject } from 'react'

import {
  isClickInside,
  keepTabInside,
  useFocusInside,
  useWindowClick,
} from '../foundation/overlay/overlay.ts'
import { CloseIcon } from '../icons/app/app-icons.ts'
import { t } from '../texts/texts.ts'
import { Button, DialogRootElement } from '../widgets/screen/screen.ts'
import styles from './notifications.module.css'

interface NotificationDropdownPanelProps {
  /** The element that contains both the bell and the panel. */
  place: RefObject<HTMLElement | null>
  onClose(): void
  children: ReactNode
}

/**
 * Rendered within the top bar, unlike the menus, which cover everything. This way the dialog that opens from the panel
 * can cover it.
 */
export function NotificationDropdownPanel({ place, onClose, children }: NotificationDropdownPanelProps) {
  const panel = useRef<HTMLElement>(null)
  const dialogs = DialogRootElement.useAsBorrowed()
  const titleId = useId()
  useFocusInside(panel)
  useWindowClick(true, (event) => {
    if (!isClickInside(event, place.current, dialogs)) onClose()
  })

  function handleKey(event: KeyboardEvent<HTMLElement>) {
    if (event.key === 'Escape' && event.currentTarget.contains(event.target as Element)) onClose()
    else keepTabInside(event)
  }
  return (
    <section
      ref={panel}
      role="dialog"
      aria-labelledby={titleId}
      tabIndex={-1}
      className={styles.panel}
      onKeyDown={handleKey}
    >
      <header className={styles.head}>
        <h2 id={titleId}>{t('AppComponent.notificationPanel.notifications')}</h2>
        <Button
          buttonVariant="text"
          buttonSize="small"
          icon={<CloseIcon size={16} />}
          title={t('common.close')}
          onClick={onClose}
        />
      </header>
      {children}
    </section>
  )
}

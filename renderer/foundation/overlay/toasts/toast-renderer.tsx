import './fade.css'
import { useEffect, useEffectEvent, useRef, useState } from 'react'

import styles from './toast-notification.module.css'
import { generateRootLevelContainer } from '../root-level-container.tsx'
import { runTransition, useAppearTransition } from '../transition.ts'
import { ToastNotificationEvents } from './toast-manager.ts'
import type { ToastManager, ToastRecord } from './toast-manager.ts'
import { ToastNotification } from './toast.tsx'

const FADE_MS = 400
const entering = { start: 'fade-enter', active: 'fade-enter-active' }
const leaving = { start: 'fade-exit', active: 'fade-exit-active' }

export const ToastNotificationStyles = { rootElement: styles.rootElement }

export const ToastNotificationRootElement = generateRootLevelContainer({
  IDENTIFIER: 'NIMBREL-TOAST-NOTIFICATION-ROOT-ELEMENT',
  className: ToastNotificationStyles.rootElement,
})

/** Renders the current toasts in the order in which they appeared, and removed ones until they have faded out. */
export function ToastList({ manager }: { manager: ToastManager }) {
  const live = useLiveToasts(manager)
  const [shown, setShown] = useState(live)
  const arrived = live.filter((toast) => !shown.includes(toast))
  if (arrived.length > 0) setShown([...shown, ...arrived])

  return ToastNotificationRootElement.renderOnTopOf(
    <div role="log" aria-live="polite">
      {shown.map((toast) => (
        <FadingToast
          key={toast.id}
          toast={toast}
          isLeaving={!live.includes(toast)}
          onRemove={manager.remove}
          onFaded={() => setShown((current) => current.filter((other) => other !== toast))}
        />
      ))}
    </div>,
  )
}

function useLiveToasts({ listNotifications }: ToastManager): readonly ToastRecord[] {
  const [toasts, setToasts] = useState(() => [...listNotifications])
  const container = ToastNotificationRootElement.useAsBorrowed()
  useEffect(() => {
    const show = () => setToasts([...listNotifications])
    show()
    return ToastNotificationEvents.subscribe('change', (toast) => {
      if (listNotifications.has(toast)) raise(container)
      show()
    })
  }, [listNotifications, container])
  return toasts
}

/**
 * Menus and the tour are in the browser's top layer, where the last one opened covers the others. This moves the
 * toasts to the top again.
 */
function raise(container: HTMLElement): void {
  // The DOM of the tests has no top layer. Without a container, the toasts are in the body, which cannot be a popover.
  if (!('showPopover' in container) || container === document.body) return
  container.popover = 'manual'
  container.hidePopover()
  container.showPopover()
}

interface FadingToastProps {
  toast: ToastRecord
  isLeaving: boolean
  onRemove(toast: ToastRecord): void
  onFaded(): void
}

function FadingToast({ toast, isLeaving, onRemove, onFaded }: FadingToastProps) {
  const wrapper = useRef<HTMLDivElement>(null)
  const endFading = useEffectEvent(onFaded)
  useAppearTransition(wrapper, entering, FADE_MS)
  useEffect(() => {
    if (!isLeaving || !wrapper.current) return
    return runTransition(wrapper.current, leaving, FADE_MS, () => endFading())
  }, [isLeaving])
  return (
    <div ref={wrapper} className={styles.toastNotificationWrapper}>
      <ToastNotification dataToastNotification={toast} onRemoveNotification={onRemove} />
    </div>
  )
}

import type { ReactNode } from 'react'

import { DAY_MS } from '../../../../shared/core/clock.ts'
import { BaseAppEvent } from '../../../../shared/core/events.ts'
import { Keygen } from '../../hooks/hooks.ts'

/** The values are also class names in the style sheet. */
export const ToastNotificationType = {
  positive: 'toastNotificationPositive',
  negative: 'toastNotificationNegative',
  normal: 'toastNotificationNormal',
} as const
export type ToastNotificationType = (typeof ToastNotificationType)[keyof typeof ToastNotificationType]

export interface ToastDetails {
  game: ReactNode
  errorCode: ReactNode
  errorText: ReactNode
}

export interface ToastRequest {
  content: ReactNode
  contentDetails?: ToastDetails
  enableCloseIcon: boolean
  type: ToastNotificationType
  /** How long the toast stays, in milliseconds. */
  timeOut: number
}

export interface ToastRecord extends ToastRequest {
  id: string
}

export interface ToastManager {
  id: symbol
  /** The shown toasts, in the order in which they appeared. */
  listNotifications: Set<ToastRecord>
  event: typeof ToastNotificationEvents
  /** Returns a function that removes the toast. */
  add(request: ToastRequest): () => void
  remove(toast: ToastRecord): void
  /** Removes all toasts, including those that are held back. */
  clear(): void
  /** Hides the toasts that stay until closed, and new ones like them, until it is called with false. */
  holdBack(isHeldBack: boolean): void
}

/** Shared by the whole page. "change" carries the toast that was added or removed. */
export const ToastNotificationEvents = new BaseAppEvent<{ change: ToastRecord }>()

const MAXIMUM_TOASTS = 3

/** For work that may fail overnight or over a weekend, so that members can read it when they are back. */
export const UNTIL_CLOSED_MS = 7 * DAY_MS

const staysUntilClosed = ({ timeOut }: ToastRequest): boolean => timeOut === UNTIL_CLOSED_MS

const isEqual = (one: ToastRequest, other: ToastRequest): boolean =>
  one.content === other.content &&
  (['game', 'errorCode', 'errorText'] as const).every(
    (detail) => one.contentDetails?.[detail] === other.contentDetails?.[detail],
  )

export function makeToastManager(): ToastManager {
  const keys = Keygen()
  const listNotifications = new Set<ToastRecord>()
  /** Toasts that stay until closed, but had to make room for newer ones. They return as soon as there is room. */
  const waiting = new Set<ToastRecord>()
  let isHeldBack = false

  function showWaiting() {
    for (const toast of waiting) {
      if (isHeldBack || listNotifications.size >= MAXIMUM_TOASTS) return
      waiting.delete(toast)
      listNotifications.add(toast)
      ToastNotificationEvents.emit('change', toast)
    }
  }

  function remove(toast: ToastRecord) {
    waiting.delete(toast)
    listNotifications.delete(toast)
    ToastNotificationEvents.emit('change', toast)
    showWaiting()
  }

  function takeDown(toast: ToastRecord) {
    remove(toast)
    if (staysUntilClosed(toast)) waiting.add(toast)
  }

  function add(request: ToastRequest): () => void {
    const toast = { id: keys.next().value, ...request }
    // A deploy may fail again and again overnight. The member then closes only one toast.
    if (staysUntilClosed(toast))
      [...listNotifications, ...waiting].filter((other) => isEqual(toast, other)).forEach(remove)
    const takeBack = () => remove(toast)
    // Never cancelled, because removing a toast twice does no harm.
    setTimeout(takeBack, toast.timeOut)
    if (isHeldBack && staysUntilClosed(toast)) {
      waiting.add(toast)
      return takeBack
    }
    listNotifications.add(toast)
    const lasting = [...listNotifications].filter(staysUntilClosed)
    // If only one of them stays until closed, it remains in sight.
    const oldest = [...listNotifications].find((other) => lasting.length > 1 || other !== lasting[0])
    if (listNotifications.size > MAXIMUM_TOASTS && oldest) takeDown(oldest)
    ToastNotificationEvents.emit('change', toast)
    return takeBack
  }

  function clear() {
    waiting.clear()
    listNotifications.forEach(remove)
  }

  function holdBack(isWanted: boolean) {
    isHeldBack = isWanted
    if (isHeldBack) [...listNotifications].filter(staysUntilClosed).forEach(takeDown)
    else showWaiting()
  }

  return {
    id: Symbol('ToastManager'),
    listNotifications,
    event: ToastNotificationEvents,
    add,
    remove,
    clear,
    holdBack,
  }
}

/** Time to read a text with that many characters, in milliseconds. */
export function getDefaultTimeoutByTextLength(length: number): number {
  if (length <= 20) return 4000
  if (length <= 80) return 8000
  if (length <= 120) return 16_000
  if (length > 120) return 32_000
  return 5000
}

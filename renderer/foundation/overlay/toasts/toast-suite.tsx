import { createContext, use, useEffect, useState } from 'react'
import type { ReactNode } from 'react'

import { getDefaultTimeoutByTextLength, makeToastManager, ToastNotificationType } from './toast-manager.ts'
import type { ToastManager } from './toast-manager.ts'
import { ToastList, ToastNotificationRootElement } from './toast-renderer.tsx'

const ManagerContext = createContext<ToastManager | undefined>(undefined)

/** Undefined outside the provider and during its first render. Toasts are not shown then. */
const useAsBorrow = () => use(ManagerContext)

function ProvideManager({ children }: { children: ReactNode }) {
  const [manager, setManager] = useState<ToastManager>()
  // Only a mounted page can show toasts.
  // oxlint-disable-next-line react/set-state-in-effect
  useEffect(() => setManager((current) => current ?? makeToastManager()), [])
  return <ManagerContext value={manager}>{children}</ManagerContext>
}

export const ToastNotificationManager = { Context: ManagerContext, Provide: ProvideManager, useAsBorrow }

export function ToastNotificationRenderer() {
  const manager = useAsBorrow()
  return manager && <ToastList manager={manager} />
}

function Provide({ children }: { children: ReactNode }) {
  return (
    <ProvideManager>
      <ToastNotificationRootElement.ProvideFromNewElement>
        <ToastNotificationRenderer />
        {children}
      </ToastNotificationRootElement.ProvideFromNewElement>
    </ProvideManager>
  )
}

/** Short messages that disappear by themselves: `ToastNotificationSuite.use()?.add(…)`. */
export const ToastNotificationSuite = {
  Provide,
  use: useAsBorrow,
  Type: ToastNotificationType,
  getDefaultTimeoutByTextLength,
}

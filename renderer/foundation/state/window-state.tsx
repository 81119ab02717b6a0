import { createContext, use, useEffect, useMemo, useState } from 'react'
import type { ReactNode } from 'react'

import { useAppStateContainer } from './app-state-context.ts'

interface WindowState {
  /** Minimised or hidden: nobody sees the page now. */
  isMinimized: boolean
  setIsMinimized(isMinimized: boolean): void
}

const WindowStateContext = createContext<Partial<WindowState>>({})

/** Empty outside the provider. */
export const useWindowState = (): Partial<WindowState> => use(WindowStateContext)

export function WindowStateProvider({ children }: { children: ReactNode }) {
  const { currentWindow } = useAppStateContainer().state
  const [isMinimized, setIsMinimized] = useState(() => currentWindow.isMinimized())

  useEffect(() => {
    const disappear = () => setIsMinimized(true)
    const appear = () => setIsMinimized(false)
    const subscriptions = [
      currentWindow.on('minimize', disappear),
      currentWindow.on('hide', disappear),
      currentWindow.on('restore', appear),
      currentWindow.on('show', appear),
    ]
    return () => subscriptions.forEach((unsubscribe) => unsubscribe())
  }, [currentWindow])

  const state = useMemo(() => ({ isMinimized, setIsMinimized }), [isMinimized])
  return <WindowStateContext value={state}>{children}</WindowStateContext>
}

import { useEffect, useEffectEvent, useRef } from 'react'

import { useAppStateContainer } from './app-state-context.ts'

/** Ends what belongs to a component once it has gone. Without a network it is only hidden, and comes back as it was. */
export function useWhenLeft(leave: () => void): void {
  const container = useAppStateContainer()
  const isDrawn = useRef(false)
  const end = useEffectEvent(leave)
  useEffect(() => {
    isDrawn.current = true
    return () => {
      isDrawn.current = false
      if (container.state.app.hasNoNetwork) return
      // In development, effects are run twice.
      queueMicrotask(() => {
        if (!isDrawn.current) end()
      })
    }
  }, [container])
}

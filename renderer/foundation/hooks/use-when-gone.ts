import { useEffectEvent, useInsertionEffect } from 'react'

/**
 * Cleans up when a component has really unmounted. Without a network the page is only hidden, but React runs the
 * cleanup of all other effects then, too.
 */
export function useWhenGone(end: () => void): void {
  const endLatest = useEffectEvent(end)
  // Deferred, because an insertion effect must not update state.
  useInsertionEffect(() => () => queueMicrotask(() => endLatest()), [])
}

import { useEffectEvent, useInsertionEffect } from 'react'

/**
 * Ends what belongs to a component, once that has gone for good. The page is only hidden while there is no network, which
 * all other effects take for an end.
 */
export function useWhenGone(end: () => void): void {
  const endLatest = useEffectEvent(end)
  // Nothing may be drawn again from within the effect itself.
  useInsertionEffect(() => () => queueMicrotask(() => endLatest()), [])
}

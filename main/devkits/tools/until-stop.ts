import type { Hub } from '../../frame/hub.ts'

/** Aborts when the hub quits. */
export function untilStop({ onStop }: Pick<Hub, 'onStop'>): AbortSignal {
  const stopping = new AbortController()
  onStop(() => stopping.abort())
  return stopping.signal
}

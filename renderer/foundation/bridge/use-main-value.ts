import { useEffect, useEffectEvent, useState } from 'react'

import type { Unsubscribe } from '../../../shared/core/events.ts'
import { reportTo } from '../logging/page-logger.ts'

/**
 * A value that the main process keeps. Read once, then updated by `follow`; null until the answer arrives:
 *
 *   const [protocol] = useMainValue(nimbrelProtocolModuleProxy.getProtocol)
 *   const [isOn] = useMainValue(autostart.isEnabled, autostart.onChange)
 *
 * The second element sets what the member has chosen. A value that is set or published while the first read is running
 * is newer than the read's answer, and stays.
 */
export function useMainValue<Value>(
  read: () => Promise<Value>,
  follow?: (take: (value: Value) => void) => Unsubscribe,
): [value: Value | null, take: (value: Value) => void] {
  const [value, setValue] = useState<{ known: Value } | null>(null)
  const [take] = useState(() => (known: Value) => setValue({ known }))
  const begin = useEffectEvent(() => {
    const stop = follow?.(take)
    read().then((known) => setValue((told) => told ?? { known }), reportTo('[mainValue] / read'))
    return stop
  })
  useEffect(() => begin(), [])
  return [value && value.known, take]
}

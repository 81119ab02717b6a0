import { useEffect, useEffectEvent } from 'react'

import { TOAST_MS, useNotify } from '../../foundation/overlay/overlay.ts'

/** Says once for each failure of a query that there was one. */
export function useToastOfError(error: object | null, line: string): void {
  const { warn } = useNotify()
  const tell = useEffectEvent(() => warn(line, TOAST_MS))
  useEffect(() => {
    if (error) tell()
  }, [error])
}

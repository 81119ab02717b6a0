import { useEffect, useEffectEvent } from 'react'

import { TOAST_MS, useNotify } from '../../foundation/overlay/overlay.ts'

/** Shows a toast once for each error of a query. */
export function useToastOfError(error: object | null, line: string): void {
  const { warn } = useNotify()
  const tell = useEffectEvent(() => warn(line, TOAST_MS))
  useEffect(() => {
    if (error) tell()
  }, [error])
}

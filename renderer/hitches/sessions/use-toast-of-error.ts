import { useEffect, useEffectEvent } from 'react'

import { useNotify } from '../../foundation/overlay/overlay.ts'

const TOLD_FOR_MS = 4000

/** Says once for each failure of a query that there was one. */
export function useToastOfError(error: object | null, line: string): void {
  const { warn } = useNotify()
  const tell = useEffectEvent(() => warn(line, TOLD_FOR_MS))
  useEffect(() => {
    if (error) tell()
  }, [error])
}

import { useEffect, useState } from 'react'

import { canStartOn } from '../engine/platform-hints.ts'
import type { PlatformPair } from '../engine/platform-hints.ts'

/** Whether the executable exists and suits the platform. Null until the main process has answered. */
export function useEntryPointCheck(
  gameArchivePath: string,
  pair: PlatformPair | null,
  entryPoint: string,
): boolean | null {
  const [checked, setChecked] = useState<{ key: string; holds: boolean } | null>(null)
  const platform = pair?.hint.platform
  const key = JSON.stringify([gameArchivePath, platform, entryPoint])

  useEffect(() => {
    if (!platform) return
    let isStale = false
    void canStartOn(platform, { gameArchivePath, entryPoint }).then((holds) => {
      if (!isStale) setChecked({ key, holds })
    })
    return () => {
      isStale = true
    }
  }, [gameArchivePath, platform, entryPoint, key])

  return checked?.key === key ? checked.holds : null
}

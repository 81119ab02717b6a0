import { useEffect } from 'react'

import { analyticEvent } from '../../foundation/analytics/analytics.ts'
import { ActionAppProxy } from '../../foundation/proxies/proxies.ts'

let launch: Promise<{ isFirstLaunch: boolean }> | null = null

/** Must be called before React renders, because the main process sends this event as soon as the page has loaded. */
export function hearLaunch(): void {
  launch = new Promise((resolve) => {
    ActionAppProxy.onLaunch((kind) => resolve({ isFirstLaunch: kind === 'first_launch' }))
  })
}

/** Reports the launch only once, even if the component mounts again. */
export function useLaunchEvent(): void {
  useEffect(() => {
    void launch?.then(analyticEvent.onLaunch)
    launch = null
  }, [])
}

import { useEffect } from 'react'

import { analyticEvent } from '../../foundation/analytics/analytics.ts'
import { ActionAppProxy } from '../../foundation/proxies/proxies.ts'

let launch: Promise<{ isFirstLaunch: boolean }> | null = null

/** The main process tells of it as soon as the page has loaded, a moment before anything drawn could listen. */
export function hearLaunch(): void {
  launch = new Promise((resolve) => {
    ActionAppProxy.onLaunch((kind) => resolve({ isFirstLaunch: kind === 'first_launch' }))
  })
}

/** Reports it once, however often what reports it is mounted. */
export function useLaunchEvent(): void {
  useEffect(() => {
    void launch?.then(analyticEvent.onLaunch)
    launch = null
  }, [])
}

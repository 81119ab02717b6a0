/** What a platform's folder gives to the page. `platforms.ts` has one line for each. */
import type { ComponentType } from 'react'

import type { PageFeature } from '../page-shell/page-feature.tsx'
import type { HearResults } from './kit/results.ts'

/** A tab of the Devices page. */
export interface DevicesTab {
  label: string
  /** Below the address of the Devices page. */
  path: `/${string}`
  clickData: string
  Page: ComponentType
}

/** `parts` are what the platform draws in other features, above all on the cards of its builds. */
export interface DevkitPlatform extends Pick<PageFeature, 'parts' | 'gameWorkers'> {
  tab?: DevicesTab
  hearResults?: HearResults
}

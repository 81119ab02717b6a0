/** What the folder of a platform adds to the page. `platforms.ts` has one line for each platform. */
import type { ComponentType } from 'react'

import type { PageFeature } from '../page-shell/page-feature.tsx'
import type { HearResults } from './kit/results.ts'

/** A tab of the Devices page. */
export interface DevicesTab {
  label: string
  /** Relative to the address of the Devices page. */
  path: `/${string}`
  clickData: string
  Page: ComponentType
}

/** `parts` are the platform's components in other features, mainly on the cards of its builds. */
export interface DevkitPlatform extends Pick<PageFeature, 'parts' | 'gameWorkers'> {
  tab?: DevicesTab
  hearResults?: HearResults
}

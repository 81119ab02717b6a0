/** The help menu in the top bar. */
import { HelpMenuWidget } from '../page-shell/frame/places.ts'
import { fill } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { HelpMenu } from './help-menu.tsx'

export { HelpMenuEntry } from './help-menu-entry.tsx'

/**
 * Puts `HelpMenu` into the `HelpMenuWidget` place of the page shell; `parts` is all that this
 * feature contributes.
 */
export const help: PageFeature = { parts: [fill(HelpMenuWidget, HelpMenu)] }

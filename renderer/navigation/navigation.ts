/** The rail at the window's left edge, where members switch between their studios. */
import { fill } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { NamespacesNoKelvoConnectSidebar, NamespacesSidebar } from '../page-shell/frame/places.ts'
import { GameRail } from './game-rail.tsx'
import { StudioRail } from './studio-rail.tsx'

export { useOpenWebConsole } from './web-console.ts'

export const navigation: PageFeature = {
  parts: [fill(NamespacesSidebar, StudioRail), fill(NamespacesNoKelvoConnectSidebar, GameRail)],
}

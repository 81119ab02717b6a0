/** How a game has crashed on players' machines: by cause, and one by one. */
import { crashPath, gamePath } from '../foundation/vocabulary/hub-routes.ts'
import { lazily, Redirect } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { StillToCome } from '../page-shell/still-to-come.tsx'

export const crashes: PageFeature = {
  gameRoutes: [
    { path: crashPath.issues, Component: StillToCome },
    { path: crashPath.events, Component: StillToCome },
    { path: crashPath.issue, Component: lazily(() => import('./issue/issue-page.tsx'), 'IssuePage') },
    { path: `${gamePath.crash}/*`, element: <Redirect to={crashPath.issues} /> },
  ],
}

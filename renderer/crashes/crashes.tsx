/** How a game has crashed on players' machines: by cause, and one by one. */
import { crashPath, gamePath } from '../foundation/vocabulary/hub-routes.ts'
import { lazily, Redirect } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'

const CrashPage = lazily(() => import('./lists/crash-page.tsx'), 'CrashPage')

export const crashes: PageFeature = {
  gameRoutes: [
    // One component in one place stays when the other tab opens.
    { path: crashPath.issues, Component: CrashPage },
    { path: crashPath.events, Component: CrashPage },
    { path: crashPath.issue, Component: lazily(() => import('./issue/issue-page.tsx'), 'IssuePage') },
    { path: `${gamePath.crash}/*`, element: <Redirect to={crashPath.issues} /> },
  ],
}

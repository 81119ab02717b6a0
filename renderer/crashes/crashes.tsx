/** The pages about a game's crashes: issues, single crashes, and the details of an issue. */
import { crashPath, gamePath } from '../foundation/vocabulary/hub-routes.ts'
import { lazily, Redirect } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'

const CrashPage = lazily(() => import('./lists/crash-page.tsx'), 'CrashPage')

export const crashes: PageFeature = {
  gameRoutes: [
    // Both tabs use the same component, so it stays mounted when the member switches between them.
    { path: crashPath.issues, Component: CrashPage },
    { path: crashPath.events, Component: CrashPage },
    { path: crashPath.issue, Component: lazily(() => import('./issue/issue-page.tsx'), 'IssuePage') },
    { path: `${gamePath.crash}/*`, element: <Redirect to={crashPath.issues} /> },
  ],
}

/** Drops of the frame rate on players' machines, and the play sessions in which they happened. */
import { gamePath } from '../foundation/vocabulary/hub-routes.ts'
import { OnlyWithHitchReports } from '../page-shell/hooks/hitch-reports.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { StillToCome } from '../page-shell/still-to-come.tsx'

export const hitches: PageFeature = {
  gameRoutes: [
    {
      Component: OnlyWithHitchReports,
      children: [
        { path: `${gamePath.hitches}/*`, Component: StillToCome },
        { path: `${gamePath.sessions}/*`, Component: StillToCome },
      ],
    },
  ],
}

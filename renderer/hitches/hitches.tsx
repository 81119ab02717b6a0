/** Drops of the frame rate on players' machines, and the play sessions in which they happened. */
import { Suspense } from 'react'

import { gamePath, hitchPath } from '../foundation/vocabulary/hub-routes.ts'
import { OnlyWithHitchReports } from '../page-shell/hooks/hitch-reports.tsx'
import { lazily } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { StillToCome } from '../page-shell/still-to-come.tsx'
import { LoadingState } from '../widgets/screen/screen.ts'
import type { FlightRecorderProps } from './flight-recorder/flight-recorder.tsx'

const Recorder = lazily(() => import('./flight-recorder/flight-recorder.tsx'), 'FlightRecorder')

/** The drops of one play session along its time, from which the member chooses one to look into. */
export const FlightRecorder = (props: FlightRecorderProps) => (
  <Suspense fallback={<LoadingState />}>
    <Recorder {...props} />
  </Suspense>
)

export const hitches: PageFeature = {
  gameRoutes: [
    {
      Component: OnlyWithHitchReports,
      children: [
        { path: `${gamePath.hitches}/*`, Component: StillToCome },
        { path: gamePath.sessions, Component: StillToCome },
        {
          path: hitchPath.session,
          Component: lazily(() => import('./sessions/session-page.tsx'), 'SessionDetailRoute'),
        },
      ],
    },
  ],
}

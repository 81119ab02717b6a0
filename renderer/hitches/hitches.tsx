/** Hitches, which the screen calls "FPS drops", and the play sessions in which they happened. */
import { gamePath, hitchPath } from '../foundation/vocabulary/hub-routes.ts'
import { OnlyWithHitchReports } from '../page-shell/hooks/hitch-reports.tsx'
import { lazily, Redirect, WhenLoaded } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { LoadingState } from '../widgets/screen/screen.ts'
import type { FlightRecorderProps } from './flight-recorder/flight-recorder.tsx'

const Recorder = lazily(() => import('./flight-recorder/flight-recorder.tsx'), 'FlightRecorder')

/** A timeline with the hitches of a play session, and the details of the selected one. Loads its code on first use. */
export const FlightRecorder = (props: FlightRecorderProps) => (
  <WhenLoaded gap={<LoadingState />}>
    <Recorder {...props} />
  </WhenLoaded>
)

const HitchPage = lazily(() => import('./lists/hitch-page.tsx'), 'HitchPage')

export const hitches: PageFeature = {
  gameRoutes: [
    {
      Component: OnlyWithHitchReports,
      children: [
        // Both tabs use the same component, so it stays mounted when the member switches between them.
        { path: hitchPath.list, Component: HitchPage },
        { path: hitchPath.aggregated, Component: HitchPage },
        { path: `${gamePath.hitches}/*`, element: <Redirect to={hitchPath.list} /> },
        {
          path: gamePath.sessions,
          Component: lazily(() => import('./sessions/sessions-list.tsx'), 'SessionsListRoute'),
        },
        {
          path: hitchPath.session,
          Component: lazily(() => import('./sessions/session-page.tsx'), 'SessionDetailRoute'),
        },
      ],
    },
  ],
}

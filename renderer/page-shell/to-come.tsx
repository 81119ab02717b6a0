/** The areas of a game whose pages are not built yet. Each line goes when its feature brings its own. */
import { gamePath, menus } from '../foundation/vocabulary/hub-routes.ts'
import { GameListContentNoGame } from './game-choice/game-list.tsx'
import { OnlyWithHitchReports } from './hooks/hitch-reports.tsx'
import type { PageFeature } from './page-feature.tsx'
import { StillToCome } from './still-to-come.tsx'

export const toCome: readonly PageFeature[] = [
  // A studio's first game will be made there.
  { routes: [{ path: `/:namespace${menus.createGame}`, Component: GameListContentNoGame }] },
  { gameRoutes: [{ path: `${gamePath.crash}/*`, Component: StillToCome }] },
  {
    gameRoutes: [
      {
        Component: OnlyWithHitchReports,
        children: [gamePath.hitches, gamePath.sessions].map((path) => ({
          path: `${path}/*`,
          Component: StillToCome,
        })),
      },
    ],
  },
]

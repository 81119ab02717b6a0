/** The areas of a game whose pages are not built yet. Each line goes when its feature brings its own. */
import { menus } from '../foundation/vocabulary/hub-routes.ts'
import { GameListContentNoGame } from './game-choice/game-list.tsx'
import type { PageFeature } from './page-feature.tsx'

export const toCome: readonly PageFeature[] = [
  // A studio's first game will be made there.
  { routes: [{ path: `/:namespace${menus.createGame}`, Component: GameListContentNoGame }] },
]

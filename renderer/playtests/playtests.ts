/** The page of a playtest: its state, its builds and its report. */
import { gameChannelPath } from '../foundation/vocabulary/hub-routes.ts'
import { lazily } from '../page-shell/page-feature.tsx'
import type { PageFeature } from '../page-shell/page-feature.tsx'
import { PlaytestNews } from './playtest-news.ts'

const PlaytestPage = lazily(() => import('./playtest-page.tsx'), 'PlaytestPage')

export const playtests: PageFeature = {
  gameRoutes: [
    { path: gameChannelPath.playtest, Component: PlaytestPage },
    { path: gameChannelPath.playtestArchived, Component: PlaytestPage },
  ],
  gameWorkers: [PlaytestNews],
}

/** What a studio's players try out together: the course of a playtest, its builds, and what came of it. */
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

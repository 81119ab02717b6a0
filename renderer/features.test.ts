import { matchRoutes } from 'react-router'
import type { RouteObject } from 'react-router'
import { expect, test } from 'vitest'

import { furtherScreens, installedScreens, screens } from '../test/page/screens.ts'
import { page } from './features.ts'
import { gamePath, menus } from './foundation/vocabulary/hub-routes.ts'
import { lastOpenGameRoute } from './page-shell/game-choice/last-open-games.ts'

/** These redirect, or exist only in a studio without games. */
const untried: readonly string[] = [
  gamePath.channels,
  menus.openingLink,
  lastOpenGameRoute,
  `/:namespace${menus.createGame}`,
]

const listPages = (routes: readonly RouteObject[]): RouteObject[] =>
  routes.flatMap((route) => (route.children ? listPages(route.children) : route.Component ? [route] : []))

test('each page is among the screens that are tested by keyboard and with a failing studio', () => {
  const routes = page.features.flatMap((feature) => [
    ...(feature.routes ?? []),
    ...(feature.gameRoutes ?? []),
  ])
  const tried = [...screens, ...furtherScreens, ...installedScreens].map(([address]) => {
    const matches = matchRoutes(routes, address.replaceAll(/\{.*?\}/g, 'id'))
    return matches?.at(-1)?.route
  })
  const left = listPages(routes).filter((route) => !tried.includes(route))
  expect(left.map(({ path }) => path).filter((path) => !untried.includes(path ?? ''))).toEqual([])
})

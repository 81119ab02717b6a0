import { generatePath } from 'react-router'
import { test } from 'vitest'

import { gameChannelPath, gamePath } from '../../foundation/vocabulary/hub-routes.ts'
import { startScreenTest } from '../testing/screen-test.tsx'
import { gameChoice, LatestChannel } from './game-choice.ts'

test("a game opens at the member's last channel, and a new game at the Discover page", async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const [comet, harbor] = ['Comet', 'Harbor Lights'].map((name) => studio.world.game(name).id) as [
    string,
    string,
  ]
  const channels = { gameRoutes: [{ path: gamePath.channels, Component: LatestChannel }] }
  const openAt = (at: string) => open([gameChoice, channels], { as: ada, at })

  const nightly = generatePath(gameChannelPath.distribution, { gameId: comet, channelId: 'nightly' })
  const page = await openAt(nightly)
  await page.sees(`at ${nightly}`)
  await openAt(generatePath(gamePath.channels, { gameId: comet }))
  await page.sees(`at ${nightly}`)
  await openAt(generatePath(gamePath.channels, { gameId: harbor }))
  await page.sees(`at ${generatePath(gameChannelPath.discover, { gameId: harbor })}`)
})

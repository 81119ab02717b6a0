import { generatePath } from 'react-router'
import { expect, test } from 'vitest'

import { page as hubPage } from '../features.ts'
import { gamePath } from '../foundation/vocabulary/hub-routes.ts'
import { startScreenTest } from './testing/screen-test.tsx'

test('signing in, opening a game and one of its channels asks for nothing twice', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const build = comet.build({ platform: 'linux', name: 'Comet 0.9', files: 2 })
  const nightly = comet.channel('Nightly')
  nightly.track('Desktop', build)
  nightly.subscribe(ada)
  const page = await open([...hubPage.features], {
    as: ada,
    providers: hubPage.providers,
    at: generatePath(gamePath.channels, { gameId: comet.id }),
  })
  await page.press('Nightly')
  await page.sees('Comet 0.9')
  await expect.poll(() => studio.requests.every(({ status }) => status !== undefined)).toBe(true)

  const asked = studio.requests.map(({ method, path, query, body }) =>
    JSON.stringify([method, path, query, body]),
  )
  expect(asked.filter((request, at) => asked.indexOf(request) !== at)).toEqual([])
})

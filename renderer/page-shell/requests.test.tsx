import { expect, test } from 'vitest'

import { tenantOf } from '../../studio/services/tenant-manager.ts'
import { page as hubPage } from '../features.ts'
import { gamePath } from '../foundation/vocabulary/hub-routes.ts'
import { Redirect } from './page-feature.tsx'
import { startScreenTest } from './testing/screen-test.tsx'

/** Redirects from the open game to its channels, as the real frame does. */
const start = { gameRoutes: [{ index: true, element: <Redirect to={gamePath.channels} /> }] }

test('signing in, choosing a game and opening a channel sends no request twice', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  studio.world.game('Harbor Lights')
  tenantOf(studio.world).featureFlags.kelvo_connect = true
  const build = comet.build({ platform: 'linux', name: 'Comet 0.9', files: 2 })
  const nightly = comet.channel('Nightly')
  nightly.track('Desktop', build)
  nightly.subscribe(ada)
  const page = await open([...hubPage.features, start], { as: ada, providers: hubPage.providers })
  await page.press('Comet')
  await page.press('DISTRIBUTION1')
  await page.press('Nightly')
  await page.sees('Comet 0.9')
  await expect.poll(() => studio.requests.every(({ status }) => status !== undefined)).toBe(true)

  const asked = studio.requests.map(({ method, path, query, body }) =>
    JSON.stringify([method, path, query, body]),
  )
  expect(asked.filter((request, at) => asked.indexOf(request) !== at)).toEqual([])
})

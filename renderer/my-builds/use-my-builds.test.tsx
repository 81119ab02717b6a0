import { expect, test, vi } from 'vitest'

import { providers } from '../channels/testing/installed-builds.ts'
import { recordBuild } from '../installation-orchestration/testing/record-build.ts'
import { shortenPauses, startScreenTest } from '../page-shell/testing/screen-test.tsx'
import { myBuilds } from './my-builds.tsx'

test('a build that could not be loaded appears with its size once the backend works again', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt')
  const comet = studio.world.game('Comet')
  const [harbour, lagoon] = ['harbour', 'lagoon'].map((name) =>
    comet.build({ name, smart: true, files: { 'a.pak': 3 * 1024 } }),
  )
  await open(<p>The hub is there</p>, { as: ada })
  for (const { id, row } of [harbour!, lagoon!])
    await recordBuild(id, { gameId: comet.id, gameVersionId: row.game_version_id })
  shortenPauses(60_000, 60_000)
  // Other errors would first be retried for half a minute.
  const heal = studio.faults.every(`GET *${lagoon!.id}*`, { status: 429 })
  const page = await open(myBuilds, { as: ada, at: `/games/${comet.id}/myBuilds`, providers })
  await page.sees('harbour')
  await page.sees('3 KB')
  await page.seesNot('lagoon')
  heal()
  await page.sees('lagoon')
  await vi.waitFor(() => expect(document.querySelector('table')?.textContent.match(/3 KB/g)).toHaveLength(2))
})

test('a build that the studio has deleted is still listed and can be removed', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt')
  const comet = studio.world.game('Comet')
  const { id, row } = comet.build({ name: 'harbour', smart: true })
  await open(<p>The hub is there</p>, { as: ada })
  await recordBuild(id, { gameId: comet.id, gameVersionId: row.game_version_id })
  studio.world.builds = []
  studio.world.versions = []
  const page = await open(myBuilds, { as: ada, at: `/games/${comet.id}/myBuilds`, providers })
  await page.sees('Deleted from the studio')
  await page.press('Actions')
  await page.press('Uninstall')
  await page.sees('Do you really want to uninstall the build(s)?')
})

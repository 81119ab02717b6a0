import { test } from 'vitest'

import { channels } from '../../channels/channels.tsx'
import { gameChannelPath } from '../../foundation/vocabulary/hub-routes.ts'
import { IdenticalBuildLayerProvider } from '../../installation-orchestration/identical-build-layer.ts'
import { saveUserSelectedGame } from '../../page-shell/game-choice/selected-game.ts'
import { shortenPauses, startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { generatePath } from 'react-router'
import { InstallationEngineProvider } from '../installation-engine.tsx'

async function startCard() {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const nightly = comet.channel('Nightly').subscribe(ada)
  const build = comet.version('0.9.3').build({ platform: 'linux' })
  nightly.track('Desktop', build)
  await saveUserSelectedGame(ada.userId, comet.row)
  const openChannel = () =>
    open(channels, {
      as: ada,
      at: generatePath(gameChannelPath.distribution, { gameId: comet.id, channelId: nightly.row.id }),
      providers: [IdenticalBuildLayerProvider, InstallationEngineProvider],
    })
  return { studio, build, openChannel }
}

test('a card stays when its build cannot be read, and can be refreshed', async () => {
  const { studio, build, openChannel } = await startCard()
  const mend = studio.faults.every(`GET *builds/${build.row.id}*`, { status: 400 })
  const page = await openChannel()
  await page.sees('Desktop')
  await page.sees('Build details could not be loaded.')
  mend()
  await page.press('Refresh')
  await page.sees('Download')
})

test('an open card polls its build, also after an error', async () => {
  const { studio, build, openChannel } = await startCard()
  const mend = studio.faults.every(`GET *builds/${build.row.id}*`, { status: 400 })
  shortenPauses(30_000, 30_000)
  const page = await openChannel()
  await page.sees('Build details could not be loaded.')
  mend()
  await page.sees('Download')
  build.row.build_name = 'Lighthouse'
  await page.sees('Lighthouse')
})

test("a card shows the version's name even if the build's record lacks it", async () => {
  const { build, openChannel } = await startCard()
  Reflect.deleteProperty(build.row, 'game_version_name')
  const page = await openChannel()
  await page.sees('0.9.3')
})

test('a build can be installed by members who may not read its version', async () => {
  const { studio, build, openChannel } = await startCard()
  Reflect.deleteProperty(build.row, 'game_version_name')
  studio.faults.every(`GET *versions/${build.row.game_version_id}`, { status: 403 })
  const page = await openChannel()
  await page.sees('Download')
})

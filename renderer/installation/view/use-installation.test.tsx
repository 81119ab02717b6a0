import { test } from 'vitest'

import { channels } from '../../channels/channels.tsx'
import { gameChannelPath } from '../../foundation/vocabulary/hub-routes.ts'
import { IdenticalBuildLayerProvider } from '../../installation-orchestration/identical-build-layer.ts'
import { saveUserSelectedGame } from '../../page-shell/game-choice/selected-game.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { generatePath } from 'react-router'
import { InstallationEngineProvider } from '../installation-engine.tsx'

test('a card whose build cannot be read stays, and reads it again when it is told to', async () => {
  const { studio, open } = await startScreenTest()
  const ada = studio.world.member('Ada Brandt', 'admin')
  const comet = studio.world.game('Comet')
  const nightly = comet.channel('Nightly').subscribe(ada)
  const track = nightly.track('Desktop', comet.build({ name: 'First', platform: 'linux' }))
  await saveUserSelectedGame(ada.userId, comet.row)

  const mend = studio.faults.every(`GET *builds/${track.row.builds[0]!.build_id}*`, { status: 400 })
  const page = await open(channels, {
    as: ada,
    at: generatePath(gameChannelPath.distribution, { gameId: comet.id, channelId: nightly.row.id }),
    providers: [IdenticalBuildLayerProvider, InstallationEngineProvider],
  })
  await page.sees('Desktop')
  await page.sees('Build details could not be loaded.')
  mend()
  await page.press('Refresh')
  await page.sees('Download')
})

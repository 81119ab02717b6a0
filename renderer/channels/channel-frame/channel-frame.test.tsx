import { expect, test } from 'vitest'

import { InstallationEngineProvider } from '../../installation/installation-engine.tsx'
import {
  LocalBlocksCacheRoot,
  TrackInstallationAutomationPersistorProvider,
} from '../../installation-orchestration/automation/automation.ts'
import { IdenticalBuildLayerProvider } from '../../installation-orchestration/identical-build-layer.ts'
import { RecordStoresProvider } from '../../installation-orchestration/records/records.ts'
import { startScreenTest } from '../../page-shell/testing/screen-test.tsx'
import { channels } from '../channels.tsx'

const providers = [
  IdenticalBuildLayerProvider,
  RecordStoresProvider,
  TrackInstallationAutomationPersistorProvider,
  LocalBlocksCacheRoot,
  InstallationEngineProvider,
]

const NOT_SUBSCRIBED = 'You are currently not subscribed to this channel.'

async function startWithNightly(options = {}) {
  const hub = await startScreenTest()
  const comet = hub.studio.world.game('Comet')
  const nightly = comet.channel('Nightly', options)
  const at = (kind: string) => `/games/${comet.id}/channels/${kind}/${nightly.id}`
  return { ...hub, comet, nightly, at }
}

test('a member follows a channel, and leaves it', async () => {
  const { studio, open, at } = await startWithNightly()
  const luis = studio.world.member('Luis Ferreira', 'user')
  const page = await open(channels, { as: luis, at: at('distribution'), providers })
  await page.sees(NOT_SUBSCRIBED)
  await page.sees('0 subscriber(s)')
  await page.press('Subscribe')
  await page.sees('1 subscriber(s)')
  await page.seesNot(NOT_SUBSCRIBED)
  expect(document.querySelector('aside [aria-current=page]')?.textContent).toBe('Nightly')

  await page.press('Leave this channel')
  await page.sees('You are about to leave “Nightly”')
  await page.press('Leave')
  await page.sees('DISTRIBUTION0')
})

test('an administrator brings an archived channel back, with what others have changed meanwhile', async () => {
  const { studio, open, nightly, at } = await startWithNightly({ archived: true })
  const ada = studio.world.member('Ada Brandt', 'admin')
  nightly.subscribe(ada)
  const page = await open(channels, { as: ada, at: at('distributionArchived'), providers })
  await page.find('Unarchive')
  // Somebody else has changed it since.
  nightly.row.description = 'For the fair'
  await page.press('Refresh page')
  await page.sees('For the fair')
  await page.press('Unarchive')
  await page.sees('DISTRIBUTION1')
  expect(nightly.row).toMatchObject({ archived: false, description: 'For the fair' })
})

test('a channel that the member may not see sends them on', async () => {
  const { studio, open, at } = await startWithNightly({ public: false })
  const luis = studio.world.member('Luis Ferreira', 'user')
  const page = await open(channels, { as: luis, at: at('distribution'), providers })
  await page.press('Continue to Discover')
  await page.seesNot('Access is Revoked')
})

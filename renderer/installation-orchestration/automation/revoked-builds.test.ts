import { expect, test } from 'vitest'

import { stateManagerRendererProxy } from '../../foundation/proxies/proxies.ts'
import { startEngineTest } from '../testing/engine-test.ts'
import { removeRevokedBuilds, takeLostChannels } from './revoked-builds.ts'
import type { RevocationOrder } from './revoked-builds.ts'

const MEMORY = 'remote-uninstall-tracker'

const remember = (data: string) =>
  stateManagerRendererProxy.savePersistentNamedStateAsync({ key: [MEMORY], data })

/** A member has a build of the track, and the studio has told them to give it back. */
async function startRevocation() {
  const { studio, startPage, orderOf, has } = await startEngineTest()
  const comet = studio.world.game('Comet')
  const build = comet.build({ platform: 'linux', files: 2 })
  const track = comet.channel('Main').track('Linux', build).row
  const actionApis = await startPage()
  const install = async () => {
    await actionApis.addInstallJob(orderOf(build, track))
    await has(build)
  }
  const order = (time: number): RevocationOrder => ({
    id: 'order',
    time: new Date(time).toISOString(),
    payload: { channel_id: track.channel_id, track_ids: [track.id, 'never installed'] },
  })
  await install()
  return { actionApis, install, has, build, order }
}

test('a revoked build goes once, and stays when the member is given it again', async () => {
  const { actionApis, install, has, build, order } = await startRevocation()
  const orders = { past: [order(Date.now())], live: [], actionApis }
  const channelIds = orders.past.map(({ payload }) => payload.channel_id)
  expect(await takeLostChannels(orders.past)).toEqual(channelIds)
  expect(await takeLostChannels(orders.past)).toEqual([])
  await Promise.all([removeRevokedBuilds(orders), removeRevokedBuilds(orders)])
  await has()
  await install()
  await removeRevokedBuilds(orders)
  await has(build)
})

test('orders from before an install take nothing, even when nobody knows what was done', async () => {
  const { actionApis, has, build, order } = await startRevocation()
  const lastYear = { past: [order(Date.now() - 365 * 24 * 3_600_000)], live: [], actionApis }
  await removeRevokedBuilds(lastYear)
  await has(build)
  await remember('{"order')
  await removeRevokedBuilds(lastYear)
  await removeRevokedBuilds(lastYear)
  await has(build)

  await remember('{"order')
  await removeRevokedBuilds({ past: [], live: lastYear.past, actionApis })
  await has()
})

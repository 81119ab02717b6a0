import { expect, test } from 'vitest'

import { left } from '../../../shared/core/result.ts'
import { stateManagerRendererProxy } from '../../foundation/proxies/proxies.ts'
import { startEngineTest } from '../testing/engine-test.ts'
import { removeRevokedBuilds, takeLostChannels } from './revoked-builds.ts'
import type { RevocationOrder } from './revoked-builds.ts'

const MEMORY = 'remote-uninstall-tracker'

const remember = (data: string) =>
  stateManagerRendererProxy.savePersistentNamedStateAsync({ key: [MEMORY], data })

/** Starts with an installed build, and an order of the studio to remove it. */
async function startRevocation() {
  const { studio, startPage, orderOf, has, listGames, byHand } = await startEngineTest()
  const comet = studio.world.game('Comet')
  const build = comet.build({ platform: 'linux', files: 2 })
  const track = comet.channel('Main').track('Linux', build).row
  const actionApis = await startPage()
  const install = async () => {
    await actionApis.addInstallJob(orderOf(build, track))
    await has(build)
  }
  /** Writes a file of the game beside the studio's files. */
  const play = async () => {
    const [folder] = Object.keys(await listGames())
    await byHand.write(`${folder}/crash.log`, '')
  }
  const order = (time: number): RevocationOrder => ({
    id: 'order',
    time: new Date(time).toISOString(),
    payload: {
      channel_id: track.channel_id,
      track_ids: ['never installed', track.id, 'nor this one', 'nor that'],
    },
  })
  await install()
  return { actionApis, install, play, has, build, order, checkLost: async () => true }
}

test('a revoked build is removed once, and stays when the member gets access and installs it again', async () => {
  const { install, play, has, build, order, ...tools } = await startRevocation()
  const orders = { past: [order(Date.now())], live: [], ...tools }
  const channelIds = orders.past.map(({ payload }) => payload.channel_id)
  expect(await takeLostChannels(orders.past, tools.checkLost)).toEqual(channelIds)
  expect(await takeLostChannels(orders.past, tools.checkLost)).toEqual([])
  await play()
  await Promise.all([removeRevokedBuilds(orders), removeRevokedBuilds(orders)])
  await has()
  await install()
  // The order was already carried out, so the time of the install does not matter.
  await removeRevokedBuilds({ ...orders, past: [], live: orders.past })
  await has(build)
})

test('an order that has failed is tried again', async () => {
  const { has, build, order, ...tools } = await startRevocation()
  const orders = { past: [], live: [order(Date.now())], ...tools }
  const signedOut = { addUninstallJob: async () => left(null) }
  expect(await removeRevokedBuilds({ ...orders, actionApis: signedOut })).toBe(false)
  await has(build)
  expect(await removeRevokedBuilds(orders)).toBe(true)
  await has()
})

test('a build stays while its channel can be seen, and while that is unknown', async () => {
  const { has, build, order, ...tools } = await startRevocation()
  const orders = { past: [], live: [order(Date.now())], ...tools }
  for (const isLost of [null, false]) {
    const checkLost = async () => isLost
    expect(await takeLostChannels(orders.live, checkLost)).toEqual([])
    expect(await removeRevokedBuilds({ ...orders, checkLost })).toBe(isLost !== null)
  }
  // The order was done when the member could still see the channel.
  expect(await takeLostChannels(orders.live, tools.checkLost)).toEqual([])
  expect(await removeRevokedBuilds(orders)).toBe(true)
  await has(build)
})

test('an order from before the install removes nothing, even if the record of orders is lost', async () => {
  const { has, build, order, ...tools } = await startRevocation()
  const lastYear = { past: [order(Date.now() - 365 * 24 * 3_600_000)], live: [], ...tools }
  await removeRevokedBuilds(lastYear)
  await has(build)
  await remember('{"order')
  await removeRevokedBuilds(lastYear)
  await removeRevokedBuilds(lastYear)
  await has(build)

  await remember('{"order')
  await removeRevokedBuilds({ ...lastYear, past: [], live: lastYear.past })
  await has()
})

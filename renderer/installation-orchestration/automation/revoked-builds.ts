/**
 * A studio that takes a channel from a member may have its builds removed from their machine. Each order is carried out
 * once, whether it comes while the hub runs or has waited in the history.
 */
import { inTurn } from '../../../shared/core/in-turn.ts'
import { fileLogger } from '../../foundation/logging/page-logger.ts'
import { ControlBindingProxy } from '../../foundation/proxies/proxies.ts'
import { findReference } from '../engine/references.ts'
import type { IdenticalBuildLayer } from '../identical-build-layer.ts'
import type { BuildBinding } from '../installed/mirrors.ts'
import { orderMemory } from './order-memory.ts'

export interface RevocationOrder {
  id: string
  time: string
  payload: { channel_id: string; track_ids: readonly string[] }
}

const removedBuilds = orderMemory('remote-uninstall-tracker')
const leftChannels = orderMemory('remote-unsubscribe-tracker')

const log = (step: string, message: object) => fileLogger({ scope: `[RemoteUninstall] / ${step}`, message })

interface Options {
  past: readonly RevocationOrder[]
  live: readonly RevocationOrder[]
  actionApis: Pick<IdenticalBuildLayer['actionApis'], 'addUninstallJob'>
}

const oneByOne = inTurn()

/** May be called again with the same orders. What could not be removed now is tried the next time. */
export const removeRevokedBuilds = ({ past, live, actionApis }: Options): Promise<void> =>
  oneByOne(async () => {
    const done = new Set(Object.keys((await removedBuilds.load()) ?? {}))
    const isOld = new Set(past)
    for (const order of new Set([...past, ...live])) {
      for (const trackId of order.payload.track_ids) {
        const key = `${order.id}_${trackId}`
        if (done.has(key)) continue
        log(isOld.has(order) ? 'Message history' : 'Message subscribe', {
          info: 'Added track id to uninstall job',
          trackId,
          payloadId: order.id,
          date: order.time,
        })
        // This machine may see an order of long ago for the first time. What the member was given again since stays.
        const isOutdated = isOld.has(order) && (await isInstalledAfter(order, trackId))
        if (!isOutdated && !(await removeBuildOf(trackId, order, actionApis))) continue
        done.add(key)
        await removedBuilds.add({ [key]: 'uninstalled' })
      }
    }
  })

async function isInstalledAfter(order: RevocationOrder, trackId: string): Promise<boolean> {
  const reference = await findReference({ type: 'track', trackId })
  const binding = reference && (await ControlBindingProxy.getByControlId(reference.controlId))
  return binding !== null && (binding as BuildBinding).criteria.installationDate > Date.parse(order.time)
}

/** True once nobody uses the build for the track. The engine removes it also when its game still runs, or the hub ends. */
async function removeBuildOf(
  trackId: string,
  order: RevocationOrder,
  actionApis: Options['actionApis'],
): Promise<boolean> {
  const usage = { type: 'track', trackId } as const
  const controlReference = await findReference(usage)
  if (!controlReference) return true
  const { controlId } = controlReference
  log('addUninstallJob / execute uninstall', { info: 'Executing uninstall job', trackId, controlId })
  await actionApis.addUninstallJob({ controlReference, isRemoveAll: true, remoteUninstallHistoryData: order })
  return (await findReference(usage)) === null
}

/** The channels that the member has lost since the last time. Each is told once. */
export async function takeLostChannels(orders: readonly RevocationOrder[]): Promise<string[]> {
  const known = (await leftChannels.load()) ?? {}
  const fresh = orders.filter(({ id }) => !(id in known))
  if (fresh.length === 0) return []
  await leftChannels.add(Object.fromEntries(fresh.map(({ id, payload }) => [id, payload.channel_id])))
  return [...new Set(fresh.map(({ payload }) => payload.channel_id))]
}

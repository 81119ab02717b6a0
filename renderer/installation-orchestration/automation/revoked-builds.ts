/**
 * When a studio takes a member's access to a channel away, it can also order the channel's builds to be removed from
 * their machine. Each order is carried out once, whether it arrives live or from the event history.
 */
import { inTurn } from '../../../shared/core/in-turn.ts'
import { fileLogger } from '../../foundation/logging/page-logger.ts'
import { controlBindingProxy } from '../../foundation/proxies/proxies.ts'
import { findReference } from '../engine/references.ts'
import type { IdenticalBuildLayer } from '../identical-build-layer.ts'
import type { BuildBinding } from '../installed/mirrors.ts'
import { orderMemory } from './order-memory.ts'

export interface RevocationOrder {
  id: string
  time: string
  game_id?: string | null
  payload: { channel_id: string; track_ids: readonly string[] }
}

const removedBuilds = orderMemory('remote-uninstall-tracker')
const leftChannels = orderMemory('remote-unsubscribe-tracker')

const log = (step: string, message: object) => fileLogger({ scope: `[RemoteUninstall] / ${step}`, message })

/**
 * Checks whether the member may really no longer see the channel. They may have got the access back since the order,
 * or have it in another way. Null if that is unknown.
 */
export type CheckLost = (order: RevocationOrder) => Promise<boolean | null>

interface Options {
  past: readonly RevocationOrder[]
  live: readonly RevocationOrder[]
  checkLost: CheckLost
  actionApis: Pick<IdenticalBuildLayer['actionApis'], 'addUninstallJob'>
}

const oneByOne = inTurn()

/**
 * Resolves to true when all orders are done. Otherwise a build could not be removed yet, or it is unknown whether the
 * member has lost the channel. Then call it again with the same orders.
 */
export const removeRevokedBuilds = ({ past, live, ...tools }: Options): Promise<boolean> =>
  oneByOne(async () => {
    const done = new Set(Object.keys((await removedBuilds.load()) ?? {}))
    const isOld = new Set(past)
    const tracks = [...new Set([...past, ...live])].flatMap((order) =>
      order.payload.track_ids.map((trackId) => ({ order, trackId, key: `${order.id}_${trackId}` })),
    )
    for (const { order, trackId, key } of tracks) {
      if (done.has(key)) continue
      log(isOld.has(order) ? 'Message history' : 'Message subscribe', {
        info: 'Added track id to uninstall job',
        trackId,
        payloadId: order.id,
        date: order.time,
      })
      if (!(await carryOut(order, { trackId, isOld: isOld.has(order), ...tools }))) continue
      done.add(key)
      await removedBuilds.add({ [key]: 'uninstalled' })
    }
    return tracks.every(({ key }) => done.has(key))
  })

interface TrackOfOrder extends Pick<Options, 'checkLost' | 'actionApis'> {
  trackId: string
  isOld: boolean
}

/** Returns true once the track no longer uses the build, or if the member may keep it. */
async function carryOut(
  order: RevocationOrder,
  { trackId, isOld, checkLost, actionApis }: TrackOfOrder,
): Promise<boolean> {
  const usage = { type: 'track', trackId } as const
  const controlReference = await findReference(usage)
  if (!controlReference) return true
  const { controlId } = controlReference
  // This machine may see an old order for the first time. A build that was installed after the order stays.
  if (isOld && (await isInstalledAfter(order, controlId))) return true
  const isLost = await checkLost(order)
  if (!isLost) return isLost === false
  log('addUninstallJob / execute uninstall', { info: 'Executing uninstall job', trackId, controlId })
  // The engine also removes the build later if its game is still running or the hub quits.
  await actionApis.addUninstallJob({ controlReference, isRemoveAll: true, remoteUninstallHistoryData: order })
  return (await findReference(usage)) === null
}

async function isInstalledAfter(order: RevocationOrder, controlId: string): Promise<boolean> {
  const binding = await controlBindingProxy.getByControlId(controlId)
  return binding !== null && (binding as BuildBinding).criteria.installationDate > Date.parse(order.time)
}

/** Returns the channels that the member has lost. Each order is reported only once. */
export async function takeLostChannels(
  orders: readonly RevocationOrder[],
  checkLost: CheckLost,
): Promise<string[]> {
  const known = (await leftChannels.load()) ?? {}
  const lost = new Set<string>()
  for (const order of orders.filter(({ id }) => !(id in known))) {
    const isLost = await checkLost(order)
    if (isLost === null) continue
    const { channel_id: channelId } = order.payload
    await leftChannels.add({ [order.id]: channelId })
    if (isLost) lost.add(channelId)
  }
  return [...lost]
}

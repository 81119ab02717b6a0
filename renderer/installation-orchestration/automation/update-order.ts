/** Collects everything that the engine needs to update a track to its newest build. */
import { isSmartBuild } from '../../../shared/api/builds/flags.ts'
import { fetchChannelById } from '../../../shared/api/channels/operations.ts'
import { SmartBuildInfoStatusEnum } from '../../../shared/api/smart-builds/records.ts'
import { isLeft, isRight } from '../../../shared/core/result.ts'
import { retried } from '../../foundation/backend/backend.ts'
import type { OfNamespace } from '../../foundation/backend/backend.ts'
import {
  fetchMappedBasicAndStatusWithRetry,
  fetchMappedSmartBuildManifestBulk,
} from '../../page-shell/data/calls/manifests.ts'
import type { BuildOrder } from '../engine/build-job.ts'
import type { RecordStores } from '../cache/persisted-maps.ts'
import type { RecordCache } from '../cache/record-cache.ts'
import type { FollowedTrack } from './followed-tracks.ts'
import { readReply } from './read-reply.ts'

const fetchChannel = retried(fetchChannelById)

const NOT_READY: ReadonlySet<string | undefined> = new Set([
  SmartBuildInfoStatusEnum.BUILD_NOT_READY,
  SmartBuildInfoStatusEnum.BUILD_UPLOADING,
])

interface OfBuild extends OfNamespace {
  gameId: string
  buildId: string
}

async function findPlainManifest({ buildId, ...game }: OfBuild) {
  const found = await fetchMappedBasicAndStatusWithRetry({ ...game, buildIds: [buildId] })
  return isLeft(found) ? null : (found.right.get(buildId)?.basic ?? null)
}

async function findSmartManifest({ buildId, ...game }: OfBuild) {
  const found = await fetchMappedSmartBuildManifestBulk({ ...game, buildId: [buildId] })
  const manifest = found.right.get(buildId)
  // Without a status it is unknown whether all files were uploaded.
  return manifest?.status_string && !NOT_READY.has(manifest.status_string) ? manifest : null
}

/** Reads the record again if the cache holds an error. Otherwise one error would stop the updates for ever. */
async function read<Query, T>(cache: RecordCache<Query, T>, query: Query): Promise<T | 'gone' | null> {
  const known = cache.get(query)
  if (known && isRight(known)) return known.right
  const [reply] = await cache.fetch([query])
  return readReply(reply!)
}

interface Sources {
  caller: OfNamespace
  stores: Pick<RecordStores, 'builds' | 'games' | 'versions'>
}

export const findGame = ({ stores }: Sources, { binding }: FollowedTrack) =>
  read(stores.games, binding.criteria.gameId)

/**
 * Null while the build, its files or a related record is not available. "gone" if the member has lost the channel:
 * then the other updates do not wait for this one.
 */
export async function findOrder(
  { caller, stores }: Sources,
  { track, binding }: FollowedTrack,
  game: BuildOrder['gameInfo']['game'],
): Promise<BuildOrder | 'gone' | null> {
  const { gameId } = binding.criteria
  const buildId = track.builds[0]?.build_id ?? ''
  const build = await read(stores.builds, { gameId, buildId })
  if (!build || build === 'gone') return build
  const [version, channel] = await Promise.all([
    read(stores.versions, { gameId, gameVersionId: build.game_version_id }),
    fetchChannel({ ...caller, gameId, channelId: track.channel_id }).then(readReply),
  ])
  if (version === 'gone' || channel === 'gone') return 'gone'
  const findManifest = isSmartBuild(build) ? findSmartManifest : findPlainManifest
  const manifest = await findManifest({ ...caller, gameId, buildId })
  if (!version || !channel || !manifest) return null
  return { gameInfo: { game, namespace: caller.namespace }, to: { version, build, channel, track, manifest } }
}

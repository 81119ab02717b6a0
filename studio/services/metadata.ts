/** Named values and files that belong to versions, builds and play sessions. */
import { record, text } from '../../shared/core/codec.ts'
import { bodyOf, existing, onlyFor, cutPage, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { addMetadata, metadataOf } from '../world/metadata.ts'
import type { Metadata } from '../world/metadata.ts'
import { contributors } from '../world/roles.ts'
import { buildOf, versionOf } from './named-rows.ts'
import { findPlaySession } from './play-sessions.ts'

/**
 * Has no leading slash because the session routes put it behind two different prefixes, with and
 * without v2.
 */
const games = 'namespaces/{namespace}/games/{gameId}'
const version = `/profiling/${games}/versions/{versionId}`
const build = `${version}/builds/{buildId}`
const sessionPath = `${games}/versions/{versionId}/sessions/{sessionId}`

type BuildCall = Call<'namespace' | 'gameId' | 'versionId' | 'buildId'>

export const metadata = defineService('metadata', {
  [`GET ${version}/metadata`]: (call) => {
    const { id } = versionOf(call)
    // A version's own records are those without a build. Records of its builds carry the version's
    // id too, or may do so, and are kept out by the first condition.
    return asked(call, (row) => row.build_id === null && row.game_version_id === id)
  },
  [`GET ${version}/metadata/{metadataId}`]: (call) => {
    // Refuses a version of another game before any record is searched.
    const { id: versionId } = versionOf(call)
    const builds = call.world.builds.filter(({ game_version_id }) => game_version_id === versionId)
    // Finds records of the version's builds only. A record with a null build_id matches no build,
    // so its id leads to a refusal here.
    const row = metadataOf(call.world).find(
      ({ id, build_id }) => id === call.path.metadataId && builds.some((other) => other.id === build_id),
    )
    return sent(call, existing(row, 'metadata'))
  },

  [`GET ${build}/metadata`]: (call) => {
    const { id } = buildOf(call)
    return asked(call, (row) => row.build_id === id)
  },
  [`GET ${build}/metadata/key/{key}`]: (call) => sent(call, byKey(call)),
  [`PATCH ${build}/metadata/key/{key}`]: onlyFor(contributors, (call) => {
    const { value } = bodyOf(call, record({ value: text }))
    // byKey returns the record itself and not a copy with a URL, so this changes the stored
    // values. For a build name without a record, byKey adds one first.
    Object.assign(byKey(call), { value, updated_at: call.world.time() })
    // The name exists twice, on the build and as metadata. Without this line the build would keep
    // its old name after the change.
    if (call.path.key === 'build-name') buildOf(call).build_name = value
  }),

  [`GET /profiling/v2/${sessionPath}/metadata`]: (call) => {
    const { id } = findPlaySession(call)
    // Only this list is cut into pages. The lists for versions and builds return all matching
    // records.
    return cutPage(
      call,
      asked(call, (row) => row.session_id === id),
    )
  },
  [`GET /profiling/${sessionPath}/metadata/key/{key}`]: (call) => {
    const { id } = findPlaySession(call)
    const row = metadataOf(call.world).find(
      ({ session_id, key }) => session_id === id && key === call.path.key,
    )
    return sent(call, existing(row, 'metadata'))
  },
})

/** Adds a signed URL if the record has a file. */
const sent = ({ studio }: Call, row: Metadata): Metadata => ({
  ...row,
  url: row.path && studio.storage.readAddress(row.path),
})

/**
 * The caller's condition decides whose records are meant, and the query can only narrow them
 * further. A parameter that is absent or empty does not filter.
 */
function asked(call: Call, isListed: (row: Metadata) => boolean): Metadata[] {
  const { type, filename, key } = call.query
  return metadataOf(call.world)
    .filter(
      (row) =>
        isListed(row) &&
        (!type || row.type === type) &&
        (!filename || row.filename === filename) &&
        (!key || row.key === key),
    )
    .map((row) => sent(call, row))
}

/** Returns a build's name as metadata even if it was never stored as such. */
function byKey(call: BuildCall & Call<'key'>): Metadata {
  const { id, build_name: value } = buildOf(call)
  const { key } = call.path
  // A stored record wins over the name on the build.
  const known = metadataOf(call.world).find((row) => row.build_id === id && row.key === key)
  // Three outcomes: a known record is returned, an unknown key or a build without a name is
  // refused, and a missing 'build-name' record for a named build goes on to the next line.
  if (known || key !== 'build-name' || !value) return existing(known, 'metadata')
  // A plain GET can get here too, so reading a build's name may add a record.
  return addMetadata(call.world, { build_id: id, key, value })
}

/** Creates a version with its first builds, as uploads need them. After a failure, everything created before stays. */
import { createBuild, createBuildMetadata } from '../../../../shared/api/builds/operations.ts'
import type { PostBuildResponse } from '../../../../shared/api/builds/records.ts'
import { createGameVersion, fetchGameVersions } from '../../../../shared/api/versions/operations.ts'
import { isRecord } from '../../../../shared/core/codec.ts'
import { isLeft, left, mapRight } from '../../../../shared/core/result.ts'
import type { Result } from '../../../../shared/core/result.ts'
import type { ExtendedFetchErrors } from '../../../../shared/request/failures.ts'
import { makeOnce, mutation, once, retried } from '../../../foundation/backend/backend.ts'
import type { Begun, OfGame } from '../../../foundation/backend/backend.ts'
import type { Reply } from '../calls/in-bulk.ts'

export interface VersionCreationFailure {
  kind: 'CREATE_GAME_VERSION_FAILED' | 'CREATE_BUILD_FAILED' | 'CREATE_BUILD_METADATA_FAILED'
  /** The backend's message. Empty unless creating the version itself failed. */
  errorMessage: string
}

export interface NewVersion extends OfGame {
  versionString: string
  newBuildName: string
}

export interface NewPlatform {
  name: string
  architecture: string
}

type Made = Result<VersionCreationFailure, PostBuildResponse>

const failed = (kind: VersionCreationFailure['kind']) => left({ kind, errorMessage: '' })

/**
 * The backend's `detail` is expected to be JSON text in itself, so it is parsed a second time.
 * `{"errorMessage":"Name taken"}` gives "Name taken". A missing detail, plain text, or a message
 * that isn't a string gives no message instead of throwing.
 */
function readErrorMessage({ load }: ExtendedFetchErrors): string {
  try {
    const reply: unknown = JSON.parse(load.data?.detail ?? '')
    const message = isRecord(reply) ? reply['errorMessage'] : ''
    return typeof message === 'string' ? message : ''
  } catch {
    return ''
  }
}

/**
 * With the descending sort in `fetchVersionsNamed`, this asks for the 100 newest matches. No
 * further page is read.
 */
const NEWEST = { offset: 0, limit: 100 }

type NamedVersion = Omit<NewVersion, 'newBuildName'>

/** Returns the versions with exactly this name. The backend's search also finds names that only contain it. */
export async function fetchVersionsNamed({ versionString: name, ...game }: NamedVersion) {
  const additionalParams = { search: name, sortBy: 'created_at:desc' }
  const found = await once(fetchGameVersions)({ ...game, ...NEWEST, additionalParams })
  // The comparison is exact, including upper and lower case. A search for 1.2 may bring 1.2.1 too,
  // which is dropped here. The result can be an empty list.
  return mapRight(found, ({ data }) => data.filter(({ version_string }) => version_string === name))
}

/**
 * Gives `makeOnce` two ways to get the version: look for one with the same name, or create it.
 * `before` and `onBegin` are taken out first, so they don't end up in the requests.
 */
export function createVersionOnce({
  before,
  onBegin,
  ...version
}: NamedVersion & Begun): Promise<Reply<{ id: string }>> {
  const { versionString, ...game } = version
  return makeOnce<{ id: string }>({
    apiAsyncParam: version.apiAsyncParam,
    before,
    onBegin,
    findAlike: () => fetchVersionsNamed(version),
    make: () => once(createGameVersion)({ ...game, gameVersionData: { version_string: versionString } }),
  })
}

/** If the backend sends no message, the screens use their own. */
export const versionFailure = (failure: ExtendedFetchErrors): VersionCreationFailure => ({
  kind: 'CREATE_GAME_VERSION_FAILED',
  errorMessage: readErrorMessage(failure),
})

/**
 * `buildName` is the complete name to store, which can differ from the `newBuildName` that the
 * member entered. `create` lets each hook choose whether creating the build is retried.
 */
interface NewBuild {
  gameVersionId: string
  buildId: string
  buildName: string
  platform?: NewPlatform | undefined
  create: typeof createOnce
}
const createOnce = once(createBuild)
const createWithRetry = retried(createBuild)

/**
 * Takes two requests: one creates the build, the other stores its name as metadata. If the second
 * fails, the result is a failure although the build exists.
 */
async function createNamedBuild(
  { apiAsyncParam, namespace, gameId, newBuildName }: NewVersion,
  { gameVersionId, buildId, buildName, platform, create }: NewBuild,
): Promise<Made> {
  const place = { apiAsyncParam, namespace, gameId, gameVersionId }
  // Without a platform, both platform fields are left out of the request instead of being sent as
  // undefined.
  const buildData = {
    build_id: buildId,
    game_version_id: gameVersionId,
    ...(platform && { platform_name: platform.name, platform_architecture: platform.architecture }),
  }
  const build = await create({ ...place, buildData })
  if (isLeft(build)) return failed('CREATE_BUILD_FAILED')
  // Checks what the member entered, not `buildName`. For several platforms, `buildName` also
  // contains the version and the platform, so it would never be blank.
  if (newBuildName.trim() === '') return build
  // The metadata belongs to the id in the reply, so this has to wait for the build.
  const { id } = build.right
  const body = { build_id: id, key: 'build-name', value: buildName }
  const named = await retried(createBuildMetadata)({ ...place, buildId: id, body })
  return isLeft(named) ? failed('CREATE_BUILD_METADATA_FAILED') : build
}

/**
 * The hooks below already fail with a `VersionCreationFailure`, so `tells` passes it on unchanged.
 */
const tellsItself = {
  gives: 'reply',
  keepsError: true,
  tells: (failure: VersionCreationFailure) => failure,
} as const

export const useCreateGameVersionWithBuild = mutation(
  async (version: NewVersion & { newBuildId: string; platform?: NewPlatform }): Promise<Made> => {
    // The version comes first, because the build needs its id. This is the only step whose failure
    // carries the backend's message.
    const made = await createVersionOnce(version)
    if (isLeft(made)) return left(versionFailure(made.left))
    const { newBuildId: buildId, newBuildName: buildName, platform } = version
    const build = { gameVersionId: made.right.id, buildId, buildName, platform, create: createWithRetry }
    return createNamedBuild(version, build)
  },
  tellsItself,
)

/** Creates the builds one after another. Returns the first platform's build, or the first failure. */
export const useCreateGameVersionWithMultiplePlatformsBuild = mutation(
  async (version: NewVersion & { platforms: readonly [NewPlatform, ...NewPlatform[]] }): Promise<Made> => {
    const made = await createVersionOnce(version)
    if (isLeft(made)) return left(versionFailure(made.left))
    // Keeps the result of every platform, because a failed build doesn't stop the ones after it.
    // If the second of three fails, the first and third are still attempted, and the caller gets
    // the second's failure.
    const builds: Made[] = []
    for (const platform of version.platforms) {
      // Version 1.0 with the name nightly and the platform win becomes "1.0 nightly_win".
      const buildName = `${version.versionString} ${version.newBuildName}_${platform.name}`
      // Each platform gets a build id of its own, whereas the hook above takes the id from its
      // caller.
      const build = { gameVersionId: made.right.id, buildId: crypto.randomUUID(), buildName, platform }
      builds.push(await createNamedBuild(version, { ...build, create: createOnce }))
    }
    // The type of `platforms` requires at least one entry, so `builds[0]` exists.
    return builds.find(isLeft) ?? builds[0]!
  },
  tellsItself,
)

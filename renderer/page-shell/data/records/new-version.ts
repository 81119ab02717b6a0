/** Makes a version with its first builds, as an upload needs them. What was made before a failure stays. */
import { createBuild, createBuildMetadata } from '../../../../shared/api/builds/operations.ts'
import type { PostBuildResponse } from '../../../../shared/api/builds/records.ts'
import { createGameVersion } from '../../../../shared/api/versions/operations.ts'
import { isRecord } from '../../../../shared/core/codec.ts'
import { isLeft, left, right } from '../../../../shared/core/result.ts'
import type { Result } from '../../../../shared/core/result.ts'
import type { ExtendedFetchErrors } from '../../../../shared/request/failures.ts'
import { mutation, once, retried } from '../../../foundation/backend/backend.ts'
import type { Caller } from '../../../foundation/backend/backend.ts'

export interface CreationFailure {
  kind: 'CREATE_GAME_VERSION_FAILED' | 'CREATE_BUILD_FAILED' | 'CREATE_BUILD_METADATA_FAILED'
  /** The backend's own words, for a version only. */
  errorMessage: string
}

export interface NewVersion extends Caller {
  namespace: string
  gameId: string
  versionString: string
  newBuildName: string
}

export interface NewPlatform {
  name: string
  architecture: string
}

type Made = Result<CreationFailure, PostBuildResponse>

const failed = (kind: CreationFailure['kind'], errorMessage = '') => left({ kind, errorMessage })

function readErrorMessage({ load }: ExtendedFetchErrors): string {
  try {
    const reply: unknown = JSON.parse(load.data?.detail ?? '')
    const message = isRecord(reply) ? reply['errorMessage'] : ''
    return typeof message === 'string' ? message : ''
  } catch {
    return ''
  }
}

/** Gives its id. */
export async function createVersion({
  apiAsyncParam,
  namespace,
  gameId,
  versionString,
}: Omit<NewVersion, 'newBuildName'>): Promise<Result<CreationFailure, string>> {
  const gameVersionData = { version_string: versionString }
  const version = await retried(createGameVersion)({ apiAsyncParam, namespace, gameId, gameVersionData })
  return isLeft(version)
    ? failed('CREATE_GAME_VERSION_FAILED', readErrorMessage(version.left))
    : right(version.right.id)
}

interface NewBuild {
  gameVersionId: string
  buildId: string
  buildName: string
  platform?: NewPlatform | undefined
  create: typeof createOnce
}
const createOnce = once(createBuild)
const createWithRetry = retried(createBuild)

async function createNamedBuild(
  { apiAsyncParam, namespace, gameId, newBuildName }: NewVersion,
  { gameVersionId, buildId, buildName, platform, create }: NewBuild,
): Promise<Made> {
  const place = { apiAsyncParam, namespace, gameId, gameVersionId }
  const buildData = {
    build_id: buildId,
    game_version_id: gameVersionId,
    ...(platform && { platform_name: platform.name, platform_architecture: platform.architecture }),
  }
  const build = await create({ ...place, buildData })
  if (isLeft(build)) return failed('CREATE_BUILD_FAILED')
  if (newBuildName.trim() === '') return build
  const { id } = build.right
  const body = { build_id: id, key: 'build-name', value: buildName }
  const named = await retried(createBuildMetadata)({ ...place, buildId: id, body })
  return isLeft(named) ? failed('CREATE_BUILD_METADATA_FAILED') : build
}

const tellsItself = {
  gives: 'reply',
  keepsError: true,
  tells: (failure: CreationFailure) => failure,
} as const

export const useCreateGameVersionWithBuild = mutation(
  async (version: NewVersion & { newBuildId: string; platform?: NewPlatform }): Promise<Made> => {
    const made = await createVersion(version)
    if (isLeft(made)) return made
    const { newBuildId: buildId, newBuildName: buildName, platform } = version
    const build = { gameVersionId: made.right, buildId, buildName, platform, create: createWithRetry }
    return createNamedBuild(version, build)
  },
  tellsItself,
)

/** One build after the other. Gives the first platform's, or the first failure. */
export const useCreateGameVersionWithMultiplePlatformsBuild = mutation(
  async (version: NewVersion & { platforms: readonly [NewPlatform, ...NewPlatform[]] }): Promise<Made> => {
    const made = await createVersion(version)
    if (isLeft(made)) return made
    const builds: Made[] = []
    for (const platform of version.platforms) {
      const buildName = `${version.versionString} ${version.newBuildName}_${platform.name}`
      const build = { gameVersionId: made.right, buildId: crypto.randomUUID(), buildName, platform }
      builds.push(await createNamedBuild(version, { ...build, create: createOnce }))
    }
    return builds.find(isLeft) ?? builds[0]!
  },
  tellsItself,
)

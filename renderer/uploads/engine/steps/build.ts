/** Creates the build that gets the files, or takes an existing one without files. */
import { FlagHelper, isSmartBuild } from '../../../../shared/api/builds/flags.ts'
import { fetchBuildById } from '../../../../shared/api/builds/operations.ts'
import { isLeft, left, right } from '../../../../shared/core/result.ts'
import type { Result } from '../../../../shared/core/result.ts'
import { retried } from '../../../foundation/backend/backend.ts'
import { formatDatetime } from '../../../foundation/dates/dates.ts'
import {
  postAppendFlagBuildWithRetry,
  postBuildMetadataWithRetry,
  postBuildWithRetry,
} from '../../../page-shell/data/calls/builds.ts'
import { createVersionOnce, versionFailure } from '../../../page-shell/data/replies/new-version.ts'
import type { VersionCreationFailure } from '../../../page-shell/data/replies/new-version.ts'
import type {
  BegunUpload,
  EmptyBuild,
  Remains,
  UploadFailure,
  UploadInput,
  UploadTarget,
  UploadTools,
} from '../upload-records.ts'
import { waitForBuildStatusAvailable } from './files.ts'
import { isRefusedWith } from '../../../page-shell/data/calls/studio-reach.ts'
import { takeBack } from './take-back.ts'

type Prepared = Result<UploadFailure, BegunUpload>

const failed = (kind: VersionCreationFailure['kind'], remains: Remains) =>
  left({ kind, errorMessage: '', remains })

function begin({ channelDirective: directive, platform }: UploadInput, target: UploadTarget): BegunUpload {
  const track: BegunUpload['track'] =
    directive.type === 'existing'
      ? { is: 'chosen', trackId: directive.data.id }
      : {
          is: 'wanted',
          // Without a name the track gets a unique one.
          name: directive.name || crypto.randomUUID(),
          channelId: directive.channelId,
          platformId: platform.id,
        }
  return { uploadId: null, target, track }
}

/** The backend and every hub choose the installer by this flag. */
function markAsSmart({ target }: BegunUpload, { apiAsyncParam }: UploadTools) {
  const { namespace, gameId, versionId, buildId } = target
  const flag = FlagHelper.hasSmartBuild
  return postAppendFlagBuildWithRetry({ apiAsyncParam, namespace, gameId, versionId, buildId, flag })
}

/**
 * Reads the build again, since the page may have read hours ago that it is empty, and of which kind. A smart build
 * stays smart, whatever the member has chosen.
 */
async function takeEmptyBuild(input: UploadInput, { id }: EmptyBuild, tools: UploadTools): Promise<Prepared> {
  const { apiAsyncParam, clock } = tools
  const { namespace, gameId, uploadBackendType } = input
  const place = { namespace, gameId, buildId: id }
  const notStarted = left({ kind: 'UPLOAD_NOT_STARTED', remains: 'nothing' } as const)
  const found = await retried(fetchBuildById)({ ...place, apiAsyncParam })
  if (isLeft(found)) return notStarted
  const isSmart = isSmartBuild(found.right)
  const known = { ...place, type: isSmart ? ('smartbuild' as const) : ('buildinfo' as const) }
  const arrival = await waitForBuildStatusAvailable({ ...known, apiAsyncParam }, { clock })
  if (arrival === 'there') return left({ kind: 'BUILD_IS_FULL' })
  if (arrival === 'coming') return left({ kind: 'BUILD_IS_COMING' })
  // The build may have files after all, and cancelling the upload would delete them.
  if (!arrival) return notStarted
  const type = isSmart ? 'smartbuild' : uploadBackendType
  const upload = begin(input, { ...place, type, versionId: found.right.game_version_id, made: 'nothing' })
  if (type === 'smartbuild' && !isSmart && isLeft(await markAsSmart(upload, tools))) {
    return failed('CREATE_BUILD_FAILED', 'nothing')
  }
  return right(upload)
}

const MOST_SECONDS = 10

/**
 * Returns the version's id. A version without a name is named after the time; if that name is taken, the next second
 * is tried.
 */
async function createVersion(
  input: UploadInput,
  upload: BegunUpload,
  tools: UploadTools,
): Promise<Result<UploadFailure, string>> {
  const { namespace, gameId } = input
  const given = input.versionString.trim()
  const begunMs = Date.now()
  for (let second = 0; ; second++) {
    const name = given || formatDatetime(begunMs + 1000 * second)
    const version = await createVersionOnce({
      apiAsyncParam: tools.apiAsyncParam,
      namespace,
      gameId,
      versionString: name,
      // Noted before the request, so that the version can be removed even if the page reloads during it.
      onBegin: (before) =>
        tools.keep({ ...upload, newVersion: { name, before: [...before], askedMs: Date.now() } }),
    })
    if (!isLeft(version)) return right(version.right.id)
    const isTaken = !given && isRefusedWith(version, 409)
    if (isTaken && second < MOST_SECONDS) continue
    // After a lost answer, `createVersionOnce` has searched for the version. One that appears later may be a colleague's.
    return left({ ...versionFailure(version.left), remains: 'nothing' })
  }
}

/** If the smart flag or the name is refused, the build stays. */
async function createNewBuild(
  input: UploadInput,
  upload: BegunUpload,
  tools: UploadTools,
): Promise<Prepared> {
  const { apiAsyncParam } = tools
  const { namespace, gameId, buildId, versionId } = upload.target
  await tools.keep(upload)
  const made = await postBuildWithRetry(apiAsyncParam, namespace, gameId, versionId, {
    build_id: buildId,
    game_version_id: versionId,
    platform_name: input.platform.name,
    platform_architecture: input.platform.architecture,
  })
  if (isLeft(made)) return failed('CREATE_BUILD_FAILED', await takeBack(upload, tools))
  const { id, game_version_id } = made.right
  const known = { ...upload, target: { ...upload.target, buildId: id, versionId: game_version_id } }
  if (known.target.type === 'smartbuild' && isLeft(await markAsSmart(known, tools))) {
    return failed('CREATE_BUILD_FAILED', 'empty build')
  }
  const name = input.buildNameString
  if (name.trim() !== '') {
    const body = { build_id: id, key: 'build-name', value: name }
    const place = [apiAsyncParam, namespace, gameId, game_version_id, id] as const
    if (isLeft(await postBuildMetadataWithRetry(...place, body))) {
      return failed('CREATE_BUILD_METADATA_FAILED', 'empty build')
    }
  }
  return right(known)
}

export async function prepareBuild(input: UploadInput, tools: UploadTools): Promise<Prepared> {
  const { existingBuild, versionId = '', uploadBackendType: type, namespace, gameId } = input
  if (existingBuild) return takeEmptyBuild(input, existingBuild, tools)
  const made = versionId ? 'build' : 'version and build'
  const target: UploadTarget = {
    namespace,
    gameId,
    type,
    buildId: crypto.randomUUID(),
    versionId,
    made,
  }
  const upload = begin(input, target)
  if (versionId) return createNewBuild(input, upload, tools)
  const version = await createVersion(input, upload, tools)
  if (isLeft(version)) return version
  return createNewBuild(input, { ...upload, target: { ...target, versionId: version.right } }, tools)
}

/**
 * Uploads by the maker's tool. It announces the files, sends each one to the URL that it gets, and then commits. This
 * works in the same way for both kinds of builds, under different paths.
 */
import { list, number, record, refine, text } from '../../shared/core/codec.ts'
import type { TypeOf } from '../../shared/core/codec.ts'
import { checksumOf } from '../content/digests.ts'
import { bodyOf, errorCodes, existing, onlyFor, refuse, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { newBuildContent } from '../world/build.ts'
import { contributors } from '../world/roles.ts'
import { perWorld } from '../world/world.ts'

const plain = '/buildinfo/public/namespaces/{namespace}/games/{gameId}/versions/{buildId}'
const smart = '/build/namespaces/{namespace}/games/{gameId}/builds/{buildId}'

/**
 * A path must be relative, with forward slashes and no empty or parent parts. "data/map.bin"
 * passes, while "/data", "data//map.bin", "data/", "../map.bin" and "C:map.bin" are refused. An
 * empty path is refused too, since splitting it gives one empty part.
 */
const staysInFolder = (path: string) =>
  !path.startsWith('/') &&
  !/[\\:]/.test(path) &&
  !path.split('/').some((part) => part === '..' || part === '')

/**
 * One bad path makes the whole announcement invalid. The checksum is what commit later compares
 * with the file that arrived.
 */
const AnnouncementCodec = record({
  entry_point: text,
  files: list(
    record({ path: refine(text, 'RelativePath', staysInFolder), filesize: number, checksum: text }),
  ),
})

type UploadCall = Call<'namespace' | 'gameId' | 'buildId'>

/**
 * Carries the list of files from announce to commit, by build id. A second announcement for the
 * same build replaces the first.
 */
const announcementsOf = perWorld(() => new Map<string, TypeOf<typeof AnnouncementCodec>>())

export const uploads = defineService('uploads', {
  [`POST ${plain}/uploads`]: onlyFor(contributors, announce),
  [`POST ${plain}/uploads/commit`]: onlyFor(contributors, commit),
  [`POST ${smart}/uploads`]: onlyFor(contributors, announce),
  [`POST ${smart}/uploads/commit`]: onlyFor(contributors, commit),
})

/**
 * announce hands out upload addresses for these names and commit reads the files back under them,
 * so both must build the name here.
 */
const nameOf = (buildId: string, path: string) => `uploads/${buildId}/${path}`

/**
 * Starts an upload in two places: the announcement is remembered and the build gets new content in
 * the state "UPLOADING". commit needs both. The build and the body are checked before either is
 * written.
 */
function announce(call: UploadCall) {
  const { world, path, studio } = call
  const build = existing(
    world.builds.find(({ id }) => id === path.buildId),
    'build',
  )
  const announcement = bodyOf(call, AnnouncementCodec)
  announcementsOf(world).set(path.buildId, announcement)
  newBuildContent(world, build, path.gameId, { state: 'UPLOADING', entryPoint: announcement.entry_point })
  return {
    files: announcement.files.map((file) => ({
      path: file.path,
      upload_url: studio.storage.uploadAddress(nameOf(path.buildId, file.path)),
    })),
  }
}

/** A build becomes available only if all announced files have arrived undamaged. */
async function commit({ world, path, studio }: UploadCall) {
  const announcement = announcementsOf(world).get(path.buildId)
  const content = world.contents.get(path.buildId)
  // The state lets each announcement be committed only while its upload is open. After a success
  // it is "AVAILABLE" and after a failure "UPLOAD_INCOMPLETE", so another commit gets a conflict
  // until the files are announced again.
  if (!announcement || content?.state !== 'UPLOADING') {
    return refuse(409, errorCodes.conflict, 'there is no such upload')
  }
  // The results keep the order of the announcement. A file that is missing or has the wrong
  // checksum becomes null and does not stop the checks of the others.
  const files = await Promise.all(
    announcement.files.map(async (file) => {
      const arrived = studio.storage.get(nameOf(path.buildId, file.path))
      // The test for a missing file comes first, so no checksum is computed without content.
      const isWhole = arrived !== undefined && (await checksumOf(arrived)) === file.checksum
      return isWhole
        ? { path: file.path, uuid: world.newId(`upload ${path.buildId}`), content: arrived }
        : null
    }),
  )
  const complete = files.filter((file) => file !== null)
  // With three announced files and one damaged, two remain and 2 < 3 refuses the commit. The state
  // is set before the refusal, because nothing after it runs.
  if (complete.length < files.length) {
    content.state = 'UPLOAD_INCOMPLETE'
    return refuse(422, errorCodes.validation, 'files are missing or damaged')
  }
  // The files and the state are set in one step, so content marked as available has its files.
  Object.assign(content, { files: complete, state: 'AVAILABLE', updatedAt: world.time() })
}

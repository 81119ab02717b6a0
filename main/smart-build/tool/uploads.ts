/** Uploads builds with the maker's tool, which has a different command for each kind of build. */
import { systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { number, record } from '../../../shared/core/codec.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { DownloadOutCombineCodec } from '../../../shared/installers/tool-records.ts'
import { UnableToCallError, UnsupportedArchError } from '../../../shared/installers/upload-records.ts'
import type {
  BuildInfoUploadBuildParams,
  CommonUploadError,
  CommonUploadResult,
  UploadProgress,
} from '../../../shared/installers/upload-records.ts'
import { getExePath } from '../../frame/tool-paths.ts'
import type { LibsDirPath } from '../../frame/tool-paths.ts'
import { runProgram } from '../../processes/run.ts'
import { flags } from './flags.ts'
import { makeRecordReader, makeSecretHider } from './output.ts'

/** Pieces of what the tool writes to its standard output and error. */
export class CommonUploadEvents extends BaseAppEvent<{ out: string; err: string }> {}

/** A running upload. */
export interface CommonUploadControl {
  readonly events: CommonUploadEvents
  cancel(): void
  readonly endPromise: Promise<Result<CommonUploadResult, CommonUploadResult>>
  /** Null until the tool has reported some. */
  readonly progress: UploadProgress | null
}

type StartedUpload = Promise<Result<CommonUploadError, CommonUploadControl>>

interface UploadKind {
  type: CommonUploadResult['type']
  readProgress(record: unknown): UploadProgress | null
  /** Turns a piece of output into what listeners get. */
  present(piece: string): string
  /** Removed from the tool's output, which may repeat its arguments. */
  secrets: readonly (string | null | undefined)[]
  isSuccess(code: number | null): boolean
}

async function startUpload(program: string, args: readonly string[], kind: UploadKind): StartedUpload {
  const events = new CommonUploadEvents()
  let progress: UploadProgress | null = null
  let canceled = false
  const reader = makeRecordReader((found) => {
    progress = kind.readProgress(found) ?? progress
  })
  const tell = (name: 'out' | 'err', text: string) => {
    if (text !== '') events.emit(name, kind.present(text))
  }
  const [out, err] = [makeSecretHider(kind.secrets), makeSecretHider(kind.secrets)]
  const run = await runProgram(program, args, {
    onOutput(piece) {
      reader.read(piece)
      tell('out', out.read(piece))
    },
    onError: (piece) => tell('err', err.read(piece)),
  })
  if (isLeft(run)) return left(UnableToCallError.make(null))

  const { ended, kill } = run.right
  return right({
    events,
    get progress() {
      return progress
    },
    cancel() {
      canceled = true
      void kill()
    },
    endPromise: ended.then(({ code }) => {
      tell('out', out.end())
      tell('err', err.end())
      const result = { type: kind.type, code, canceled }
      return kind.isSuccess(code) ? right(result) : left(result)
    }),
  })
}

export const uploadSmartBuild = (
  program: string,
  args: readonly string[],
  secrets: UploadKind['secrets'],
): StartedUpload =>
  startUpload(program, args, {
    type: 'smartbuild',
    secrets,
    readProgress(found) {
      if (!DownloadOutCombineCodec.is(found)) return null
      const { current, total, current_byte: uploadedBytes, total_byte: totalBytes } = found
      return {
        uploadedFile: current,
        totalFile: total,
        ...(uploadedBytes !== undefined && { uploadedBytes }),
        ...(totalBytes !== undefined && { totalBytes }),
      }
    },
    present: (piece) => piece,
    isSuccess: (code) => code === 0,
  })

const BuildInfoUploadProgressCodec = record(
  { totalBytes: number, totalFileCount: number, uploadedBytes: number, uploadedFileCount: number },
  'BuildInfoUploadProgress',
)

export interface PlainUpload extends BuildInfoUploadBuildParams {
  baseUrl: string
  /** The tool reads the access token from this file, so that it is not on the command line. */
  bearerFilePath: string
  /** Hidden in the tool's output. */
  token: string
}

export type NimbrelCLIBinding = ReturnType<typeof makeNimbrelCLIBinding>

function makeNimbrelCLIBinding(libs: LibsDirPath, clock: Clock = systemClock) {
  return {
    async upload(upload: PlainUpload): StartedUpload {
      const program = getExePath(libs)
      if (isLeft(program)) return left(UnsupportedArchError.make(null))
      const args = [
        'game-binary',
        'upload-bearer',
        ...flags({
          '--base-url': upload.baseUrl,
          '--namespace': upload.namespace,
          '--game-id': upload.gameId,
          '--version-id': upload.gameVersionId,
          '--build-id': upload.gameBuildId,
          '--game-archive': upload.gameArchivePath,
          '--entry-point': upload.entryPointPath,
          '--bearer-file': upload.bearerFilePath,
        }),
      ]
      return startUpload(program.right, args, {
        type: 'buildinfo',
        secrets: [upload.token, upload.encryptionKey],
        readProgress(found) {
          if (!BuildInfoUploadProgressCodec.is(found)) return null
          const { totalFileCount, uploadedFileCount, totalBytes, uploadedBytes } = found
          return { totalFile: totalFileCount, uploadedFile: uploadedFileCount, totalBytes, uploadedBytes }
        },
        present: (piece) => `[${new Date(clock.now()).toISOString()}] ${piece}`,
        // Only the backend knows whether the build has arrived.
        isSuccess: () => true,
      })
    },
  }
}

export const NimbrelCLIBindingHelper = { getExePath, new: makeNimbrelCLIBinding }

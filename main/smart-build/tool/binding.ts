/** All commands of the maker's tool for smart builds. */
import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { Codec } from '../../../shared/core/codec.ts'
import { mapLeft } from '../../../shared/core/result.ts'
import {
  ActiveDiagnosticOperationIdOutCodec,
  ActiveDiagnosticOutCodec,
  DownloadOutCombineCodec,
  PreDownloadInfoOutCombineCodec,
  StagingRemainingDBJobStatus,
  VerifyRepairOutCombineCodec,
} from '../../../shared/installers/tool-records.ts'
import type {
  DownloadOutCombine,
  PreDownloadInfoOutCombine,
  VerifyRepairOutCombine,
} from '../../../shared/installers/tool-records.ts'
import type { BuildInfoUploadBuildParams } from '../../../shared/installers/upload-records.ts'
import { getNimbrelCLIExeLibDirPath } from '../../frame/tool-paths.ts'
import type { LibsDirPath } from '../../frame/tool-paths.ts'
import { flags, optionalFlags } from './flags.ts'
import { startJob } from './job.ts'
import type { ExitCode, ToolJob } from './job.ts'
import { makeRecordReader, makeRemainingJobsReader } from './output.ts'
import { uploadSmartBuild } from './uploads.ts'

/** How much of the machine the tool may use. */
export const IOPriority = { low: '1', medium: '2', high: '3' } as const

export interface BuildAccess {
  baseURL: string
  token: string
  namespace: string
  buildId: string
  gameId: string
  /** The folder in which the tool keeps its downloads. */
  cacheDir: string
}

interface Listening {
  /** Called with each piece of the tool's standard output. */
  onStdout?: (piece: string) => void
}

interface Priority {
  priority?: string | null
}

export interface SmartBuildUpload extends BuildInfoUploadBuildParams {
  baseURL: string
  token: string
}

export interface StagedBuild extends BuildAccess {
  /** The folder in which the build is, or will be, installed. */
  pathStaging: string
}

export interface DownloadJob extends ToolJob<DownloadOutCombine> {
  /** The id under which the tool keeps the diagnostics of this download. */
  readonly eventsOperation: BaseAppEvent<{ message: { operation_id: string } }>
}

/** `params` is the command line, with the token hidden. */
export interface VerifyFailure {
  code: ExitCode
  params: readonly string[]
}

const accessFlags = ({ baseURL, token, namespace, buildId, gameId }: BuildAccess) => ({
  '--base-url': baseURL,
  '--access-token': token,
  '--namespace': namespace,
  '--build-id': buildId,
  '--game-id': gameId,
})

const stagedFlags = (build: StagedBuild) => ({
  ...accessFlags(build),
  '--stage-dir': build.pathStaging,
  '--cache-dir': build.cacheDir,
})

function maskToken(args: readonly string[]): string[] {
  const at = args.indexOf('--access-token') + 1
  return args.map((arg, position) => (at > 0 && position === at ? '***' : arg))
}

/** The hub reacts to these records. All other progress is only shown, so some of it can be skipped. */
const PROGRESS = { skimsExceptFor: /operation_id|migration_start|stage_finish/ }

/** Emits the records of one kind and ignores all others. */
const recordsOf =
  <Message>(codec: Codec<Message>, options?: typeof PROGRESS) =>
  (emit: (message: Message) => void) => [
    makeRecordReader((record) => {
      if (codec.is(record)) emit(record)
    }, options),
  ]

const progressRecords = recordsOf(DownloadOutCombineCodec, PROGRESS)

/** Adds the number of remaining database jobs to the progress. Its first value above 0 counts as the total. */
function stagingRecords(emit: (message: DownloadOutCombine) => void) {
  let initial = 0
  const emitCount = (count: number) => {
    initial ||= count
    emit({
      current: 0,
      total: 0,
      status: StagingRemainingDBJobStatus,
      remaining_db_job: count,
      remaining_db_job_initial: initial,
    })
  }
  return [...progressRecords(emit), makeRemainingJobsReader(emitCount)]
}

export type NimbrelCLISmartBuildBinding = ReturnType<typeof makeBinding>

function makeBinding(libs: LibsDirPath) {
  const program = getNimbrelCLIExeLibDirPath(libs)

  const checkStage = (command: 'verify' | 'repair', build: StagedBuild) => {
    const args = ['smartbuild', 'stage', command, ...flags(stagedFlags(build))]
    return { args, job: startJob(program, args, { read: recordsOf(VerifyRepairOutCombineCodec, PROGRESS) }) }
  }

  return {
    downloadBuild({ priority, onStdout, ...build }: BuildAccess & Priority & Listening): DownloadJob {
      const args = [
        'smartbuild',
        'download',
        ...flags({ ...accessFlags(build), '--cache-dir': build.cacheDir }),
        '--show-active-diagnostic',
        ...optionalFlags({ '--priority': priority }),
      ]
      const eventsOperation: DownloadJob['eventsOperation'] = new BaseAppEvent()
      const read = (emit: (message: DownloadOutCombine) => void) => [
        makeRecordReader((record) => {
          if (DownloadOutCombineCodec.is(record)) emit(record)
          if (ActiveDiagnosticOperationIdOutCodec.is(record)) eventsOperation.emit('message', record)
        }, PROGRESS),
      ]
      return { ...startJob(program, args, { read, onStdout }), eventsOperation }
    },

    preDownloadInfo({ onStdout, ...build }: BuildAccess & Listening): ToolJob<PreDownloadInfoOutCombine> {
      const args = [
        'smartbuild',
        'download-info',
        ...flags({
          '--base-url': build.baseURL,
          '--namespace': build.namespace,
          '--access-token': build.token,
          '--build-id': build.buildId,
          '--game-id': build.gameId,
          '--cache-dir': build.cacheDir,
        }),
      ]
      return startJob(program, args, { read: recordsOf(PreDownloadInfoOutCombineCodec), onStdout })
    },

    stageInstallBuild({
      operationId,
      priority,
      onStdout,
      ...build
    }: StagedBuild & Priority & Listening & { operationId?: string | null }): ToolJob<DownloadOutCombine> {
      const args = [
        'smartbuild',
        'stage',
        'install',
        ...flags(stagedFlags(build)),
        ...optionalFlags({ '--operation-id': operationId, '--priority': priority }),
      ]
      return startJob(program, args, { read: stagingRecords, onStdout })
    },

    stageVerifyBuild(build: StagedBuild): ToolJob<VerifyRepairOutCombine, VerifyFailure> {
      const { args, job } = checkStage('verify', build)
      const describe = (code: ExitCode): VerifyFailure => ({ code, params: maskToken(args) })
      return { ...job, endPromise: job.endPromise.then((end) => mapLeft(end, describe)) }
    },

    stageRepairBuild: (build: StagedBuild): ToolJob<VerifyRepairOutCombine> =>
      checkStage('repair', build).job,

    stageUninstallBuild: ({ pathStaging, onStdout }: Pick<StagedBuild, 'pathStaging'> & Listening) =>
      startJob(program, ['smartbuild', 'stage', 'uninstall', '--stage-dir', pathStaging], {
        read: progressRecords,
        onStdout,
      }),

    /** Packs the diagnostics of these operations into one file and reports its path. */
    getActiveDiagnostic: ({ id }: { id: readonly string[] }) =>
      startJob(program, ['diagnostic', 'package', '--operation-ids', ...id], {
        read: recordsOf(ActiveDiagnosticOutCodec),
      }),

    /** Shrinks the cache to the limit, a number of bytes. */
    maximumSchedulePurgeManagement: (cache: { cacheSizeLimit: string; cacheDir: string }): ToolJob<never> =>
      startJob(program, [
        'smartbuild',
        'cache',
        'purge',
        ...flags({ '--cache-size-limit': cache.cacheSizeLimit, '--cache-dir': cache.cacheDir }),
      ]),

    uploadBuild({ encryptionKey, priority, ...upload }: SmartBuildUpload) {
      const args = [
        'smartbuild',
        'upload',
        ...flags({
          '--access-token': upload.token,
          '--base-url': upload.baseURL,
          '--namespace': upload.namespace,
          '--game-id': upload.gameId,
          '--version-id': upload.gameVersionId,
          '--build-id': upload.gameBuildId,
          '--upload-dir': upload.gameArchivePath,
          '--entry-point': upload.entryPointPath,
        }),
        ...optionalFlags({ '--encryption-key': encryptionKey, '--priority': priority || IOPriority.high }),
      ]
      return uploadSmartBuild(program, args, [upload.token, encryptionKey])
    },
  }
}

export const NimbrelCLISmartBuildBinding = { new: makeBinding }

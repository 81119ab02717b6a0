/**
 * Uploads builds, any number at the same time. Each upload has its own run of the maker's tool, its own log and, for a
 * plain build, a token file.
 */
import { randomUUID } from 'node:crypto'

import { makeCleanUpTool } from '../../../shared/core/clean-up.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import {
  BearerTokenFileInitFailedError,
  InvalidSessionError,
} from '../../../shared/installers/upload-records.ts'
import type {
  CommonUploadError,
  CommonUploadResult,
  UploadProgress,
  UploadRequest,
} from '../../../shared/installers/upload-records.ts'
import { FileLogger, makeTimeString } from '../../frame/logs/logs.ts'
import type { CommonUploadControl, ToolBindings } from '../tool/tool.ts'
import { populateBearerTokenFile } from './bearer-file.ts'
import { makeHintQueries } from './hint-queries.ts'
import { isPlatformEntryPointExist } from './platform-hints.ts'

export interface UploadManagerOptions {
  clock: Clock
  userDataDir: string
  logDir: string
  apiParamUnauthorized: { urls: { baseUrl: string } }
  libsBindingsStore: ToolBindings
  asyncSessionGet(): Promise<{ access_token: string } | null>
}

type UploadEnd = Result<CommonUploadResult, CommonUploadResult>

export interface CommonUploadManagerEvents {
  out: { id: string; data: string }
  err: { id: string; data: string }
  end: { id: string; result: UploadEnd }
}

export type CommonUploadManager = ReturnType<typeof makeCommonUploadManager>

export function makeCommonUploadManager(options: UploadManagerOptions) {
  const { apiParamUnauthorized, asyncSessionGet, clock, libsBindingsStore, logDir, userDataDir } = options
  const { baseUrl } = apiParamUnauthorized.urls
  const events = new BaseAppEvent<CommonUploadManagerEvents>()
  const uploads = new Map<string, CommonUploadControl>()
  /**
   * The clean-ups of all uploads. They continue after an upload has ended: the log is written and the token file
   * removed.
   */
  const cleanings = new Set<Promise<unknown>>()
  /**
   * The uploads that the page has not finished with. If an upload fails, the page still has to remove what it has
   * created for it.
   */
  const followed = new Map<string, PromiseWithResolvers<void>>()
  /** Counts the calls of `cancelAll`, so that uploads that are just starting are cancelled as well. */
  let cancellations = 0

  interface Start {
    id: string
    request: UploadRequest
    token: string
    cleanUp: ReturnType<typeof makeCleanUpTool>
  }

  async function startTool({ id, request: { type, param }, token, cleanUp }: Start) {
    if (type === 'smartbuild') {
      return libsBindingsStore.nimbrelCLISmartBuildBinding.uploadBuild({ ...param, baseURL: baseUrl, token })
    }
    const file = await populateBearerTokenFile(userDataDir, id, token)
    if (isLeft(file)) return left(BearerTokenFileInitFailedError.make(null))
    cleanUp.add(file.right.remove)
    const { filePath: bearerFilePath } = file.right
    return libsBindingsStore.nimbrelCLIBinding.upload({ ...param, baseUrl, bearerFilePath, token })
  }

  async function upload(request: UploadRequest): Promise<Result<CommonUploadError, string>> {
    const id = randomUUID()
    const cancellationsBefore = cancellations
    const session = await asyncSessionGet()
    if (!session) return left(InvalidSessionError.make(null))
    const startTime = makeTimeString(clock.now())
    const fileName = `UploaderLog_${request.param.gameId}_${startTime}_${id}`
    const opened = await FileLogger.make({ dir: logDir, fileName, clock })
    if (isLeft(opened)) return opened
    const { log } = opened.right.console
    log(`Upload start: ${startTime}`)
    const withoutKey = (name: string, value: unknown) => (name === 'encryptionKey' ? undefined : value)
    log(`Parameters: ${JSON.stringify(request, withoutKey)}`)

    const cleanUp = makeCleanUpTool()
    cleanUp.add(opened.right.close)
    const token = session.access_token
    const started = await startTool({ id, request, token, cleanUp })
    if (isLeft(started)) {
      log(JSON.stringify(started.left))
      await Promise.all(cleanUp.clean())
      return started
    }

    const running = started.right
    const passOn = (kind: 'out' | 'err') => (data: string) => {
      log(data)
      events.emit(kind, { id, data })
    }
    running.events.subscribe('out', passOn('out'))
    running.events.subscribe('err', passOn('err'))
    const cleaned = running.endPromise.then(async (result) => {
      const { canceled, code } = isLeft(result) ? result.left : result.right
      log(`Upload end: ${makeTimeString(clock.now())}`)
      log(`canceled: ${canceled}`)
      log(`exit with code: ${code}`)
      uploads.delete(id)
      events.emit('end', { id, result })
      await Promise.all(cleanUp.clean())
      cleanings.delete(cleaned)
    })
    cleanings.add(cleaned)
    uploads.set(id, running)
    followed.set(id, Promise.withResolvers())
    if (cancellations !== cancellationsBefore) running.cancel()
    return right(id)
  }

  function cancelAll(): void {
    cancellations++
    for (const running of uploads.values()) running.cancel()
  }

  return {
    events,
    upload,
    async awaitOn(id: string): Promise<UploadEnd | null> {
      return (await uploads.get(id)?.endPromise) ?? null
    },
    getProgress: (id: string): UploadProgress | null => uploads.get(id)?.progress ?? null,
    cancel: (id: string): void => uploads.get(id)?.cancel(),
    cancelAll,
    isAnyRunning: () => uploads.size > 0,
    /** Called when the page has nothing more to do for the upload. */
    leave(id: string): void {
      followed.get(id)?.resolve()
      followed.delete(id)
    },
    /** Resolves once the page has finished with all uploads that are running now. */
    async allLeft(): Promise<void> {
      await Promise.all([...uploads.keys()].flatMap((id) => followed.get(id)?.promise ?? []))
    },
    /** Call this before the hub ends. Resolves once every log is written and no token is left. */
    async stop(): Promise<void> {
      cancelAll()
      await Promise.all(cleanings)
    },
    utils: { ...makeHintQueries(clock), isPlatformEntryPointExist },
  }
}

/** Gets the signed addresses from which the files of a build can be downloaded. */
import { generateBuildInfoBlocksDownloadURLs } from '../../../shared/api/build-info/operations.ts'
import { sleep } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { MissingKeyAfterFetchError } from '../../../shared/installers/install-errors.ts'
import type { SecureURLRetrievalError } from '../../../shared/installers/install-errors.ts'
import { APIAsyncParam } from '../../../shared/request/api-param.ts'
import type { APIParamUnauthorized } from '../../../shared/request/api-param.ts'
import { ExtendedFetchErrorsHelper, MissingSessionError } from '../../../shared/request/failures.ts'
import type { Session } from '../../../shared/session/session.ts'
import type { InstallLogger } from './install-logger.ts'

export interface BackendAccess {
  apiParamUnauthorized: APIParamUnauthorized
  asyncSessionGet(): Promise<Session | null | undefined>
  /** Refreshes the session after the backend has rejected it. */
  onUnauthorized(): Promise<unknown>
}

export interface SecureURLManagerParams extends BackendAccess {
  namespace: string
  /** The build's id in the build-info service. */
  buildId: string
  logger: InstallLogger
}

export type SecureURLOutcome = Result<SecureURLRetrievalError, { url: string }>
type Entry = { url: string } | { promise: Promise<SecureURLOutcome> }
type Retrieval = Promise<Result<SecureURLRetrievalError, { urls: Record<string, string> }>>

/** Keeps one address per file, which is valid for all its blocks, until the content store refuses it. */
export class SecureURLManager {
  readonly storage = { urls: new Map<string, Entry>() }
  readonly abortController = new AbortController()
  private readonly params: SecureURLManagerParams

  constructor(params: SecureURLManagerParams) {
    this.params = params
  }

  getOneAsync(fileId: string): { promise: Promise<SecureURLOutcome> } {
    const known = this.getKnown(fileId)
    if (known) return { promise: known }
    this.params.logger.log(['SecureURLManager/getCacheMiss', fileId || '-'])
    return { promise: this.bind(fileId, this.retrieve([fileId])) }
  }

  /** Requests all unknown addresses in a single call. */
  getManyAsync(fileIds: readonly string[]): { promiseMap: Map<string, Promise<SecureURLOutcome>> } {
    const promiseMap = new Map<string, Promise<SecureURLOutcome>>()
    const unknown: string[] = []
    for (const fileId of new Set(fileIds)) {
      const known = this.getKnown(fileId)
      if (known) promiseMap.set(fileId, known)
      else unknown.push(fileId)
    }
    this.params.logger.log(['SecureURLManager/getCacheMiss', unknown.join(',') || '[]'])
    if (unknown.length === 0) return { promiseMap }
    const retrieval = this.retrieve(unknown)
    for (const fileId of unknown) promiseMap.set(fileId, this.bind(fileId, retrieval))
    return { promiseMap }
  }

  markOneAsUnauthorized(fileId: string): void {
    this.params.logger.log(['SecureURLManager/markUnauthorized', fileId])
    this.storage.urls.delete(fileId)
  }

  /** For complete files, whose addresses are no longer needed. */
  forget(fileId: string): void {
    this.storage.urls.delete(fileId)
  }

  stripSecretFromURL(url: string): string {
    return stripSecretFromURL(url)
  }

  private getKnown(fileId: string): Promise<SecureURLOutcome> | null {
    const entry = this.storage.urls.get(fileId)
    if (!entry) return null
    return 'url' in entry ? Promise.resolve(right(entry)) : entry.promise
  }

  private bind(fileId: string, retrieval: Retrieval): Promise<SecureURLOutcome> {
    const { urls } = this.storage
    const promise = retrieval.then((outcome): SecureURLOutcome => {
      const isNewest = urls.get(fileId) === entry
      const url = isLeft(outcome) ? undefined : outcome.right.urls[fileId]
      if (url !== undefined) {
        if (isNewest) urls.set(fileId, { url })
        return right({ url })
      }
      if (isNewest) urls.delete(fileId)
      return isLeft(outcome) ? outcome : left(MissingKeyAfterFetchError.make(fileId))
    })
    const entry: Entry = { promise }
    urls.set(fileId, entry)
    return promise
  }

  private async retrieve(blockUUIDs: string[]): Retrieval {
    const { apiParamUnauthorized, asyncSessionGet, onUnauthorized, namespace, buildId } = this.params
    const apiParam = await APIAsyncParam.toAPIParam(
      APIAsyncParam.provideBaseUrlAndSession({
        ...apiParamUnauthorized,
        abortControllerSignal: this.abortController.signal,
        session: await asyncSessionGet(),
      }),
    )
    if (!apiParam) return left(MissingSessionError.make(null))
    const outcome = await generateBuildInfoBlocksDownloadURLs({
      apiParam,
      namespace,
      buildInfoBuildId: buildId,
      blockUUIDs,
    })
    if (isLeft(outcome) && ExtendedFetchErrorsHelper.matchHTTPError(outcome.left, 401)) await onUnauthorized()
    return outcome
  }
}

/** Anybody with a signed address can download the file, so logs must not contain its secret part. */
export function stripSecretFromURL(url: string): string {
  const queryAt = url.indexOf('?')
  if (queryAt > 0) return `${url.slice(0, queryAt)}?[Redacted]`
  const host = url.split('/').slice(0, 3).join('/')
  return host === '' ? '[Redacted]' : `${host}/[Redacted]`
}

const WARM_EVERY_MS = 10_000
/** The first files are already being transferred, which requests their addresses anyway. */
const SKIPPED_FILES = 3
/**
 * How many files ahead their addresses are requested. Addresses expire, and a reply for 100,000 files would have 50
 * MB.
 */
const FILES_AHEAD = 10_000

interface WarmerParams {
  manager: SecureURLManager
  logger: InstallLogger
  clock: Clock
  isActive(): boolean
  /** The ids of the files that wait for their transfer, in order. A file with several blocks appears several times. */
  queuedFileIds(): Iterable<string>
}

/** Requests the addresses of queued files in advance, so that transfers rarely have to wait for them. */
export async function runSecureURLWarmer({ manager, logger, clock, isActive, queuedFileIds }: WarmerParams) {
  logger.log(['SecureURLWarmer/run', ''])
  while (isActive()) {
    const fileIds = new Set<string>()
    for (const fileId of queuedFileIds()) {
      if (fileIds.size === FILES_AHEAD) break
      fileIds.add(fileId)
    }
    const ahead = [...fileIds].slice(SKIPPED_FILES)
    if (ahead.length > 0) manager.getManyAsync(ahead)
    await sleep(WARM_EVERY_MS, clock, manager.abortController.signal)
  }
  logger.log(['SecureURLWarmer/exit', ''])
}

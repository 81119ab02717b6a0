import { open } from 'node:fs/promises'

import { sleep } from '../../../shared/core/clock.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { isLeft, isRight, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { PatchErrorSecureURLMissing, PatchStopInterrupt } from '../../../shared/installers/install-errors.ts'
import { FetchErrorWithResponse } from '../../../shared/request/failures.ts'
import { StatusCodes } from '../../../shared/request/status-codes.ts'
import type { InstallProgressController } from './install-progress-controller.ts'
import { retrieveURL } from './patch-url.ts'
import type { Patch } from './patches.ts'
import { runPass } from './remote-pass.ts'
import { RemotePatchStreamInfo } from './remote-plan.ts'
import { stripSecretFromURL } from './secure-urls.ts'
import { isHeldByProgram, LAST_ATTEMPT } from './staged-files.ts'

/** The block's bytes are on disk. */
export const Written = 'Written'
export type Written = typeof Written

const RETRY_MS = 1000
/**
 * The member is told after this many refusals in a row, which take about a minute. The hub keeps trying, because the
 * store may still accept a request.
 */
const MANY_DENIALS = 60
const ENDING_SIGNS: ReadonlySet<string> = new Set([
  'PatchStopInterrupt',
  'PatchErrorFileWrite',
  'PatchErrorUnknown',
])

/** Retries until the block is complete. Only a stop, a disk error or a missing address ends it earlier. */
export async function fetchRemoteBlock(
  install: InstallProgressController,
  patch: Patch,
): Promise<Result<ErrorRecord, Written>> {
  const { controller, appDirectory } = install
  const { logger, secureURLManager, params, signal } = controller
  const { blockUuid, filePath, sourceFile } = patch
  let denialsInARow = 0
  while (install.isActive()) {
    logger.log(['retrieveBlock/Remote', `uuid: ${blockUuid}`])
    const plan = await RemotePatchStreamInfo.determine({ patch, appDirectory })
    if (isLeft(plan)) return plan
    if (plan.right.bytesToFetch <= 0) return right(Written)

    const target = await retrieveURL(install, patch)
    if (isLeft(target)) return target
    const { url } = target.right
    const outcome = await runPass(install, patch, plan.right, target.right)
    logger.log(['retrieveBlock/Remote/End', `uuid: ${blockUuid}`])
    if (isRight(outcome) || (await endsBefore(install, plan.right, url, outcome.left))) return right(Written)

    const failure = outcome.left
    logFailure(install, failure, filePath, stripSecretFromURL(url))
    if (ENDING_SIGNS.has(failure.load.sign)) {
      if (await wasHeld(install, plan.right.filePath, failure)) continue
      return left(failure)
    }
    const isRefused = isRefusedAddress(failure)
    if (isRefused) secureURLManager.markOneAsUnauthorized(sourceFile.uuid)
    denialsInARow = isRefused || codeOf(failure) === StatusCodes.NOT_FOUND ? denialsInARow + 1 : 0
    if (denialsInARow === MANY_DENIALS) install.emit('error', describeDenial(failure, url))
    // After the first refusal, a new address is tried immediately. If that is refused as well, a further one is
    // unlikely to work, so wait first.
    if (!isRefused || denialsInARow > 1) await sleep(RETRY_MS, params.clock, signal)
    const retrying = `URL: ${stripSecretFromURL(url)} | filePath: ${filePath} | Retrying...`
    logger.log(['retrieveBlock/Remote', retrying])
  }
  return left(PatchStopInterrupt.make(null))
}

/**
 * Waits until no other program holds the file any more. True if one did. The block is not downloaded in the meantime,
 * but other files are.
 */
async function wasHeld(
  install: InstallProgressController,
  file: string,
  failure: ErrorRecord,
): Promise<boolean> {
  const { params, signal } = install.controller
  let attempts = 0
  while (install.isActive() && (await isHeld(file))) {
    attempts += 1
    if (attempts === LAST_ATTEMPT) install.emit('error', failure)
    await sleep(RETRY_MS, params.clock, signal)
  }
  return attempts > 0
}

async function isHeld(file: string): Promise<boolean> {
  try {
    await (await open(file, 'r+')).close()
    return false
  } catch (thrown) {
    return isHeldByProgram(thrown)
  }
}

const codeOf = ({ load }: ErrorRecord): unknown => (load.data as { code?: unknown } | null)?.code

const isRefusedAddress = (failure: ErrorRecord): boolean =>
  failure.load.sign === 'InstallNetworkNotOkError' && (codeOf(failure) === 401 || codeOf(failure) === 403)

const describeDenial = (failure: ErrorRecord, url: string): ErrorRecord =>
  PatchErrorSecureURLMissing.make(
    FetchErrorWithResponse.make({ code: Number(codeOf(failure)), url: stripSecretFromURL(url) }),
  )

/**
 * True if the stored file ends before the requested range. The checksum of the file shows later whether that is right.
 */
async function endsBefore(
  { controller }: InstallProgressController,
  { sourceStartOffset }: RemotePatchStreamInfo,
  url: string,
  failure: ErrorRecord,
): Promise<boolean> {
  if (codeOf(failure) !== 416) return false
  try {
    const { status, headers } = await controller.params.blockFetcher.head(url, { signal: controller.signal })
    const lengthBytes = Number.parseInt(String(headers['content-length'] ?? ''), 10)
    return status >= 200 && status <= 299 && lengthBytes <= sourceStartOffset
  } catch {
    return false
  }
}

function logFailure(
  { controller }: InstallProgressController,
  { load }: ErrorRecord,
  filePath: string,
  url: string,
): void {
  let detail: string
  try {
    detail = JSON.stringify({ ...load, filePath, url }, null, 2)
  } catch {
    detail = 'Error cannot be serialized'
  }
  controller.logger.log(['retrieveBlock/Remote/Error', detail])
}

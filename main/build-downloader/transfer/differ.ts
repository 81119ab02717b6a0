/** Runs the maker's build-info differ, which compares a file on disk with its new version, block by block. */
import { stat } from 'node:fs/promises'
import path from 'node:path'

import { afterWaking, systemClock } from '../../../shared/core/clock.ts'
import type { Clock } from '../../../shared/core/clock.ts'
import { decodeJson } from '../../../shared/core/codec.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { BuildInfoDifferErrors } from '../../../shared/installers/install-errors.ts'
import type { BuildInfoDifferError } from '../../../shared/installers/install-errors.ts'
import { keepEnd } from '../../processes/output.ts'
import { runStoppably } from '../../processes/run-stoppably.ts'
import { LONGEST_OUTPUT } from '../../processes/run.ts'
import { BlockSpanSetCodec } from './block-spans.ts'
import type { BlockSpanSet } from './block-spans.ts'

interface DifferEvents {
  start: { filePath: string }
  success: { filePath: string }
  /** Ends the running program. */
  stop: null
}

export interface DifferRequest {
  filePath: string
  /** The address of the checksums of the new file's blocks. */
  summaryFileURL: string
  /** The address of the new file itself. */
  referenceFileURL: string
}

export interface BuildInfoDifferBinding {
  controller: BaseAppEvent<DifferEvents>
  /** Fails with `Cancelled` after a stop, or if the program takes far too long. */
  diff(request: DifferRequest): Promise<Result<BuildInfoDifferError, BlockSpanSet>>
}

/** The program is called .exe on every platform. */
export const getDifferPath = (libs: { getLibsDirPath(): string }): string =>
  path.join(libs.getLibsDirPath(), 'buildinfo-differ', 'buildinfo-v2-differ.exe')

const LEAST_LIMIT_MS = 5 * 60_000
/** A slow drive reads 10 MB per second. */
const SLOWEST_BYTES_PER_MS = 10_000

/**
 * The differ also reads from the network and might wait there forever, so it gets a time limit that depends on the
 * size of the file.
 */
async function findLimitMs(filePath: string): Promise<number> {
  const bytes = await stat(filePath).then(
    ({ size }) => size,
    () => 0,
  )
  return LEAST_LIMIT_MS + bytes / SLOWEST_BYTES_PER_MS
}

/** `command` is the program, followed by its first arguments if it needs an interpreter. */
export function makeBuildInfoDifferBinding(
  command: readonly [string, ...string[]],
  clock: Clock = systemClock,
): BuildInfoDifferBinding {
  const controller = new BaseAppEvent<DifferEvents>()
  const [program, ...firstArguments] = command
  return {
    controller,
    async diff({ filePath, summaryFileURL, referenceFileURL }) {
      const stopper = new AbortController()
      const unsubscribe = controller.subscribe('stop', () => stopper.abort())
      controller.emit('start', { filePath })
      const stopTimer = afterWaking(clock, await findLimitMs(filePath), () => stopper.abort())
      const differArguments = [...firstArguments, filePath, summaryFileURL, referenceFileURL]
      const output = keepEnd(LONGEST_OUTPUT)
      const run = await runStoppably(program, differArguments, {
        signal: stopper.signal,
        clock,
        // Its answer is complete once it has ended, even if another program still holds its output open.
        leavesServers: true,
        onOutput: output.add,
      })
      stopTimer()
      unsubscribe()
      if (stopper.signal.aborted) return left(BuildInfoDifferErrors.Cancelled.make(null))
      if (isLeft(run)) return left(BuildInfoDifferErrors.SpawnError.make(run.left))
      const spans = decodeJson(BlockSpanSetCodec, output.text())
      if (!spans) return left(BuildInfoDifferErrors.OutputInvalid.make(null))
      controller.emit('success', { filePath })
      return right(spans)
    },
  }
}

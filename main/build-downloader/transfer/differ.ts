/** The maker's build-info differ compares a file on disk with the one of the new build, block by block. */
import path from 'node:path'

import { decodeJson } from '../../../shared/core/codec.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { BuildInfoDifferErrors } from '../../../shared/installers/install-errors.ts'
import type { BuildInfoDifferError } from '../../../shared/installers/install-errors.ts'
import { runToEnd } from '../../processes/run.ts'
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
  /** Where the checksums of the new file's blocks lie. */
  summaryFileURL: string
  /** Where the new file itself lies. */
  referenceFileURL: string
}

export interface BuildInfoDifferBinding {
  controller: BaseAppEvent<DifferEvents>
  diff(request: DifferRequest): Promise<Result<BuildInfoDifferError, BlockSpanSet>>
}

/** The program has this name on every platform. */
export const getDifferPath = (libs: { getLibsDirPath(): string }): string =>
  path.join(libs.getLibsDirPath(), 'buildinfo-differ', 'buildinfo-v2-differ.exe')

/** `command` is the program, with arguments of its own in front if it needs an interpreter. */
export function makeBuildInfoDifferBinding(...command: [string, ...string[]]): BuildInfoDifferBinding {
  const controller = new BaseAppEvent<DifferEvents>()
  const [program, ...firstArguments] = command
  return {
    controller,
    async diff({ filePath, summaryFileURL, referenceFileURL }) {
      const stopper = new AbortController()
      const unsubscribe = controller.subscribe('stop', () => stopper.abort())
      controller.emit('start', { filePath })
      const differArguments = [...firstArguments, filePath, summaryFileURL, referenceFileURL]
      const run = await runToEnd(program, differArguments, { signal: stopper.signal })
      unsubscribe()
      if (stopper.signal.aborted) return left(BuildInfoDifferErrors.Cancelled.make(null))
      if (isLeft(run)) return left(BuildInfoDifferErrors.SpawnError.make(run.left))
      const spans = decodeJson(BlockSpanSetCodec, run.right.output)
      if (!spans) return left(BuildInfoDifferErrors.OutputInvalid.make(null))
      controller.emit('success', { filePath })
      return right(spans)
    },
  }
}

import type { Result } from '../../../shared/core/result.ts'
import type { Failure } from '../tools/failure.ts'
import { runToolStoppably } from '../tools/run-tool.ts'
import type { Install, InstallToolCall } from './install-steps.ts'

/** Large builds take some minutes. */
const LIMIT_MS = 10 * 60_000

/**
 * Removes the old build from a devkit before an install. Fails only if the tool did not start. Otherwise the install is
 * tried in any case: there may be no old build, and a tool that hangs may already have removed it.
 */
export async function removeOldBuild(
  { signal, clock }: Pick<Install<unknown>, 'signal' | 'clock'>,
  { tool, args }: InstallToolCall,
): Promise<Result<Failure, unknown>> {
  const limit = new AbortController()
  const stopTimer = clock.after(LIMIT_MS, () => limit.abort())
  const removal = await runToolStoppably(tool, args, {
    clock,
    signal: AbortSignal.any([signal, limit.signal]),
  })
  stopTimer()
  return removal
}

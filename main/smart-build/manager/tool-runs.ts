/** Runs the maker's tool for a job, with the session of the signed-in member. */
import { afterWaking, waitAtMost } from '../../../shared/core/clock.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { withRetry } from '../../../shared/core/retry.ts'
import { isLeft } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { IOPriority } from '../tool/tool.ts'
import type { BuildAccess, ToolJob } from '../tool/tool.ts'
import type { Job } from './jobs.ts'
import type { SmartBuildManagerOptions, SmartBuildManagerState } from './state.ts'

/** How long new work waits for a tool that was asked to stop. Both would write to the same cache. */
const PATIENCE_MS = 10_000

/** Quitting the hub must not take much longer. */
const PATIENCE_AT_QUIT_MS = 1500

/** After its work, the tool may tidy its cache for a long time, but then reports something now and then. */
const SILENCE_MS = 60_000

const REFUSED_AGAIN_PAUSE_MS = 8000

/** For a run in which the tool has to print something now and then. */
interface HangOptions {
  silenceMs: number
  /** Called when the tool is ended because it has been silent for too long. */
  onHang(): void
}

export type ToolRuns = ReturnType<typeof makeToolRuns>

export function makeToolRuns(state: SmartBuildManagerState, options: SmartBuildManagerOptions) {
  const { apiParamUnauthorized, asyncSessionGet, clock, onUnauthorized, platform } = options
  const endings = new Set<Promise<unknown>>()
  const stopped = new Set<Pick<ToolJob<never>, 'kill'>>()

  function waitFor(ending: Promise<unknown>): void {
    const ended = waitAtMost(PATIENCE_MS, ending, clock)
      .catch(() => {})
      .finally(() => {
        endings.delete(ended)
      })
    endings.add(ended)
  }

  const stoppedToolsEnded = () => Promise.all(endings)

  function stop(tool: Pick<ToolJob<never, unknown>, 'stop' | 'kill' | 'endPromise'>): void {
    tool.stop()
    stopped.add(tool)
    waitFor(tool.endPromise.finally(() => stopped.delete(tool)))
  }

  /** Ends a tool that has been silent for too long, and kills it if it ignores that. Other work waits for its end. */
  function endInSilence(tool: Parameters<typeof stop>[0], silenceMs: number, onHang: () => void) {
    let stopTimer: Unsubscribe = () => {}
    let isStopped = false
    return {
      stop: () => stopTimer(),
      begin(): void {
        // Output after the stop request must not save the tool from being killed.
        if (isStopped) return
        stopTimer()
        stopTimer = afterWaking(clock, silenceMs, () => {
          isStopped = true
          onHang()
          stop(tool)
          stopTimer = clock.after(PATIENCE_MS, () => void tool.kill())
        })
      },
    }
  }

  return {
    stoppedToolsEnded,
    stop,

    /**
     * Call this before the hub ends. Kills tools that ignore a stop request, because they would continue without the
     * hub.
     */
    async endStoppedTools(): Promise<void> {
      await waitAtMost(PATIENCE_AT_QUIT_MS, stoppedToolsEnded(), clock)
      await Promise.all([...stopped].map((tool) => tool.kill()))
    },

    /** Null if nobody is signed in. */
    async getAccess(
      build: { buildId: string; gameId: string },
      { isRefreshed = true } = {},
    ): Promise<BuildAccess | null> {
      if (isRefreshed) await onUnauthorized()
      const session = await asyncSessionGet()
      if (!session) return null
      const { access_token: token, namespace } = session
      const { buildId, gameId } = build
      const { baseUrl: baseURL } = apiParamUnauthorized.urls
      return { baseURL, token, namespace, buildId, gameId, cacheDir: state.cache.folder }
    },

    /** Every attempt starts with a renewed session. The second follows at once, and later ones after a pause. */
    whileSessionIsRefused: <T>({ signal }: Job, attempt: () => Promise<T>) =>
      withRetry(async () => (signal.aborted ? null : attempt()), {
        clock,
        signal,
        backoff: (attempts) => (attempts === 1 ? 0 : REFUSED_AGAIN_PAUSE_MS),
      }),

    /** Null on macOS, where the tool has no priorities. */
    async getPriorityState(): Promise<string | null> {
      if (platform === 'darwin') return null
      return IOPriority[(await state.readSettings())?.smartBuildDownloadPriority ?? 'high']
    },

    /**
     * Null if the job was cancelled: the tool's exit code and last messages then mean nothing. `onMessage` returns
     * "done" once the tool only has to end.
     */
    async run<Message, Failure>(
      { signal }: Job,
      begin: () => ToolJob<Message, Failure>,
      onMessage: (message: Message) => unknown = () => {},
      hang?: HangOptions,
    ): Promise<Result<Failure, 0> | null> {
      await stoppedToolsEnded()
      if (signal.aborted) return null
      const tool = begin()
      const silence = endInSilence(tool, hang?.silenceMs ?? SILENCE_MS, hang?.onHang ?? (() => {}))
      if (hang) {
        silence.begin()
        tool.events.subscribe('output', silence.begin)
      }
      const stopTool = () => stop(tool)
      signal.addEventListener('abort', stopTool)
      tool.events.subscribe('message', (message) => {
        if (!signal.aborted && !isLeft(message) && onMessage(message.right) === 'done') silence.begin()
      })
      const end = await tool.endPromise
      silence.stop()
      signal.removeEventListener('abort', stopTool)
      return signal.aborted ? null : end
    },
  }
}

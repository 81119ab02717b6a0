import { buildSettings } from '../../shared/build-settings.ts'
import { isLeft } from '../../shared/core/result.ts'
import type { ScriptLineEnd, ScriptLineRequest } from '../../shared/playtest-scripts/channels.ts'
import type { Machine } from '../frame/hub.ts'
import { keepEnd } from '../processes/output.ts'
import type { KeptEnd } from '../processes/output.ts'
import { runStoppably } from '../processes/run-stoppably.ts'
import type { Page } from '../shell/shell.ts'

/** The only environment variables that a script gets. The hub's own environment may hold secrets of other programs. */
const KNOWN_TO_SCRIPTS = [
  'APP_VERSION',
  'GIT_HASH',
  'APP_ID',
  'PRODUCT_NAME',
  'REDIRECT_URI',
  'NIMBREL_BASE_URL',
  'ICON_URL',
  'BUILD_ENV',
  'SELF_UPDATE_URL',
  'GOOGLE_TRACKING_ID',
  'NIMBREL_BUILD_CONFIG_INFO_JSON',
  'NIMBREL_BUILD_CONFIG_INFO_NUMBER',
  'NIMBREL_WS_URL',
  'CORVANE_CDN_URL',
]

function makeEnvironment({ buildVars }: Pick<Machine, 'buildVars'>): Record<string, string> {
  const settings = { ...buildSettings.vars, ...buildVars }
  return Object.fromEntries(KNOWN_TO_SCRIPTS.map((name) => [name, settings[name] ?? '']))
}

/**
 * In characters. Programs may print for hours, but the output must fit into a dialog and into one message to the page.
 */
const KEPT_OUTPUT = 1024 * 1024

/** If the beginning was cut off, says so and starts with a whole line. */
function describeOutput({ text, isCut }: KeptEnd): string {
  const kept = text()
  return isCut() ? `… the beginning is left out\n${kept.slice(kept.indexOf('\n') + 1)}` : kept
}

/** Logs nothing, because a line's arguments may contain the member's token. */
export function makeScriptLines({
  clock,
  platform,
  ...machine
}: Pick<Machine, 'buildVars' | 'clock' | 'platform'>) {
  const env = makeEnvironment(machine)
  const running = new Map<string, { abort(): void; ended: Promise<unknown> }>()

  async function runWords(
    { words: [program = '', ...args], folder }: ScriptLineRequest,
    signal: AbortSignal,
  ): Promise<ScriptLineEnd> {
    const output = keepEnd(KEPT_OUTPUT)
    const end = await runStoppably(program, args, {
      cwd: folder,
      env,
      clock,
      signal,
      // Outside Windows, a process group is needed to kill the program with all its children.
      detached: platform !== 'win32',
      onOutput: output.add,
      onError: output.add,
    })
    if (isLeft(end)) return { out: end.left.message, exitCode: null }
    return { out: describeOutput(output), exitCode: end.right.code }
  }

  return {
    /** Aborted when the page that asked for it is gone, because no other page could abort it. */
    async run(request: ScriptLineRequest, page: Page): Promise<ScriptLineEnd> {
      const controller = new AbortController()
      const abort = () => controller.abort()
      const forgetPage = page.onGone(abort)
      const ended = runWords(request, controller.signal)
      running.set(request.launchId, { abort, ended })
      const end = await ended
      forgetPage()
      running.delete(request.launchId)
      return end
    },
    abort: (launchId: string) => running.get(launchId)?.abort(),
    /**
     * Called when the hub quits. Waits, because programs that ignore the request to exit are killed only after a
     * moment.
     */
    async stop(): Promise<void> {
      for (const { abort } of running.values()) abort()
      await Promise.all([...running.values()].map(({ ended }) => ended))
    },
  }
}

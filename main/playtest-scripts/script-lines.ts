import { buildSettings } from '../../shared/build-settings.ts'
import { isLeft } from '../../shared/core/result.ts'
import type { ScriptLineEnd, ScriptLineRequest } from '../../shared/playtest-scripts/channels.ts'
import type { Machine } from '../frame/hub.ts'
import { keepEnd } from '../processes/output.ts'
import type { KeptEnd } from '../processes/output.ts'
import { runStoppably } from '../processes/run-stoppably.ts'
import type { Page } from '../shell/shell.ts'

/** All that a script finds in its environment. The hub's own may hold secrets of other programs. */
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

/** What a dialog can show, and a page gets in one message: programs may print for hours. */
const KEPT_OUTPUT = 1024 * 1024

/** Says that there was more, and begins with a whole line. */
function describeOutput({ text, isCut }: KeptEnd): string {
  const kept = text()
  return isCut() ? `… the beginning is left out\n${kept.slice(kept.indexOf('\n') + 1)}` : kept
}

/** The words of a line may hold the member's token, so nothing here is written to a log. */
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
      // In a group of its own, so that all that it has started ends with it. Windows knows that without one.
      detached: platform !== 'win32',
      onOutput: output.add,
      onError: output.add,
    })
    if (isLeft(end)) return { out: end.left.message, exitCode: null }
    return { out: describeOutput(output), exitCode: end.right.code }
  }

  return {
    /** Ends with the page that has asked for it: no other one could end it. */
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
    /** For the end of the hub: what does not listen is ended by force, which needs a moment. */
    async stop(): Promise<void> {
      for (const { abort } of running.values()) abort()
      await Promise.all([...running.values()].map(({ ended }) => ended))
    },
  }
}

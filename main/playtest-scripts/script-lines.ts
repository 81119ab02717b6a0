import { buildSettings } from '../../shared/build-settings.ts'
import { isLeft } from '../../shared/core/result.ts'
import type { ScriptLineEnd, ScriptLineRequest } from '../../shared/playtest-scripts/channels.ts'
import type { Machine } from '../frame/hub.ts'
import { runStoppably } from '../processes/run-stoppably.ts'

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

/** The words of a line may hold the member's token, so nothing here is written to a log. */
export function makeScriptLines({ clock, ...machine }: Pick<Machine, 'buildVars' | 'clock'>) {
  const env = makeEnvironment(machine)
  const running = new Map<string, AbortController>()

  return {
    async run({ launchId, words, folder }: ScriptLineRequest): Promise<ScriptLineEnd> {
      const [program = '', ...args] = words
      const controller = new AbortController()
      running.set(launchId, controller)
      const pieces: string[] = []
      const collect = (piece: string) => void pieces.push(piece)
      const { signal } = controller
      const outputs = { onOutput: collect, onError: collect }
      const end = await runStoppably(program, args, { cwd: folder, env, signal, clock, ...outputs })
      running.delete(launchId)
      if (isLeft(end)) return { out: end.left.message, exitCode: null }
      return { out: pieces.join(''), exitCode: end.right.code }
    },
    abort: (launchId: string) => running.get(launchId)?.abort(),
    abortAll: () => running.forEach((controller) => controller.abort()),
  }
}

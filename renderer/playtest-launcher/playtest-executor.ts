/** Runs a playtest launch: the studio's script before the game, the game, and the script after it. */
import type { Track } from '../../shared/api/tracks/records.ts'
import { BaseAppEvent } from '../../shared/core/events.ts'
import { isLeft, isRight } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import type { AppVars } from '../../shared/frame/app-vars.ts'
import type { APIAsyncParam } from '../../shared/request/api-param.ts'
import { reportTo } from '../foundation/logging/page-logger.ts'
import { playtestScriptProxy } from '../foundation/proxies/proxies.ts'
import { makePath, parentOf } from '../installation-orchestration/installation-orchestration.ts'
import type { PlayRequest } from '../installation-orchestration/installation-orchestration.ts'
import type { ExecuteFn } from '../installation/installation.ts'
import type { LaunchProfile } from './launch-profile.ts'
import type { PlaytestState } from './launch-state.ts'
import { PlaytestGameExecutor } from './playtest-game.ts'
import type { GameStart } from './playtest-game.ts'
import { PlaytestScript } from './playtest-script.ts'
import type { InjectableVariables } from './playtest-script.ts'

export interface PlaytestRequest {
  appVars: AppVars
  track: Pick<Track, 'pre_script' | 'post_script'>
  namespace: string
  launchProfile: LaunchProfile
  executeParam: PlayRequest
  executeFn: ExecuteFn
  getSessionFn: APIAsyncParam['getSessionFn']
}

const withSeparatorsOf = (folder: string, inner: string): string =>
  folder.includes('\\') ? inner.replaceAll('/', '\\') : inner.replaceAll('\\', '/')

/** All variables except the token, which is requested right before a script starts. */
function makeVariables(
  { appVars, namespace, launchProfile, executeParam }: PlaytestRequest,
  alias: string,
): InjectableVariables {
  const { folder, defaultEntryPoint } = launchProfile
  const { gameId, gameVersionId, buildId } = executeParam.binding.criteria
  const entryPoint = makePath(folder, withSeparatorsOf(folder, defaultEntryPoint))
  const home = appVars.runtime['USERPROFILE'] || appVars.runtime['HOME'] || ''
  return {
    NIMBREL_BASE_URL: appVars.vars.NIMBREL_BASE_URL,
    NIMBREL_HUB_SESSION_ID_ALIAS: alias,
    NIMBREL_CLI_PATH: appVars.libsAbsolutePaths.NIMBREL_CLI,
    NIMBREL_GAME_NAMESPACE: namespace,
    NIMBREL_GAME_ENTRYPOINT: entryPoint,
    NIMBREL_GAME_VERSION_ID: gameVersionId,
    NIMBREL_GAME_ROOT_DIRECTORY: folder,
    NIMBREL_GAME_ID: gameId,
    NIMBREL_GAME_BUILD_ID: buildId,
    NIMBREL_GAME_ENTRYPOINT_DIR: parentOf(entryPoint),
    HOME: home,
    USERPROFILE: home,
  }
}

/** Logs an error and returns null, because the launch can go on without this. */
async function orComplain<T>(asked: Promise<Result<string, T>>): Promise<T | null> {
  const answer = await asked.catch((error: unknown) => ({ _tag: 'Left', left: String(error) }) as const)
  if (!isLeft(answer)) return answer.right
  reportTo('[playtestLauncher] / sessionFolder')(answer.left)
  return null
}

function makeExecutor(request: PlaytestRequest) {
  const { track, launchProfile, executeParam, executeFn } = request
  const events = new BaseAppEvent<{ change: null }>()
  const onChange = () => void events.emit('change', null)
  const alias = crypto.randomUUID()
  const variables = makeVariables(request, alias)
  const controller = new AbortController()
  const abortSignal = controller.signal

  const makeScript = (script: string) =>
    script.trim() === ''
      ? null
      : PlaytestScript.Executor.make({
          launchId: alias,
          scriptTokens: PlaytestScript.tokenize(script),
          abortSignal,
          onChange,
        })
  const preScript = makeScript(track.pre_script)
  const game = PlaytestGameExecutor.make({ abortSignal, executeParam, executeFn, onChange })
  const postScript = makeScript(track.post_script)

  async function runScript(script: typeof preScript, session: { id: string; processId: string }) {
    if (!script) return
    const member = await request.getSessionFn()
    const injectedVariables = {
      ...variables,
      NIMBREL_HUB_TOKEN: member?.access_token ?? '',
      NIMBREL_SESSION_ID: session.id,
      NIMBREL_SESSION_PROCESS_ID: session.processId,
    }
    await script.execute({ folder: launchProfile.folder, injectedVariables })
  }

  async function run(): Promise<GameStart> {
    await orComplain(playtestScriptProxy.makeSessionFolder(alias))
    await runScript(preScript, { id: '', processId: '' })
    const started = await game.execute({ NIMBREL_HUB_SESSION_ID_ALIAS: alias })
    if (postScript) {
      const id = (await orComplain(playtestScriptProxy.findSession(alias))) ?? ''
      const processId = isRight(started) ? String(started.right.pid ?? '') : ''
      await runScript(postScript, { id, processId })
    }
    return started
  }

  const getState = (): PlaytestState => ({
    preScript: preScript?.getState() ?? null,
    game: game.getState(),
    postScript: postScript?.getState() ?? null,
  })
  let running: Promise<GameStart> | null = null

  return {
    events,
    getState,
    /**
     * Runs the launch once, even if it is called again. Resolves after the whole launch, with the way the game has
     * started.
     */
    execute: (): Promise<GameStart> => (running ??= run()),
    abort() {
      controller.abort()
      onChange()
    },
    isAborted: () => abortSignal.aborted,
  }
}

export const PlaytestExecutor = { make: makeExecutor }

/** Starting the game of a card's build. */
import { ChannelPlaytestState } from '../../../shared/api/channels/records.ts'
import { sleep } from '../../../shared/core/clock.ts'
import { isLeft, isRight, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import { SpawnerError } from '../../../shared/frame/game-process.ts'
import { analyticEvent } from '../../foundation/analytics/analytics.ts'
import { fileLogger } from '../../foundation/logging/page-logger.ts'
import { describeRefusal } from '../../installation-orchestration/installation-orchestration.ts'
import { PlayErrorDialog } from '../dialogs/play-error-dialog.tsx'
import { createBehaviorOverride } from '../action-override.ts'
import type { ExecuteFn } from '../action-override.ts'
import { argumentsOf } from '../card-builds.ts'
import type { BuildToPlay, CardInstallation } from '../card-builds.ts'
import type { CardJob, CardTools } from './card-jobs.ts'

/** What every game learns of the member's studio. Nothing that a member adds can change it. */
export const makePlayEnvironment = ({ channel }: CardInstallation, userId: string) => {
  const playtest = channel?.playtest
  return {
    NIMBREL_VAR_IAM_USER_ID: userId,
    NIMBREL_VAR_PLAYTEST_ID: playtest?.state === ChannelPlaytestState.in_progress ? playtest.id : '',
    NIMBRELSDK_FLAG_CREATE_SESSION_V2: '1',
  }
}

type Log = (info: string, details?: object) => void

const logFor =
  (controlId: string): Log =>
  (info, details) =>
    fileLogger({ scope: 'InstallationView / onPlayGame', message: { info, controlId, ...details } })

/** The track's own arguments take the place of the build's. */
async function findLaunchArguments(
  { known, engine, notify }: CardTools,
  build: BuildToPlay,
  log: Log,
): Promise<string> {
  const { track } = known.installation
  if (track?.launch_argument) return track.launch_argument
  log('Fetching launch arguments...')
  const found = await engine.studio.fetchLaunchArguments(build.binding, argumentsOf(build))
  log('Fetching launch arguments finish')
  if (isRight(found)) return found.right
  notify.warn('Cannot get default launch arguments, playing without it')
  return ''
}

async function start(tools: CardTools): Promise<Result<unknown, unknown>> {
  const { known, engine } = tools
  const { current, channel } = known.installation
  if (!current) return right(null)
  analyticEvent.onClickButton('Play game')
  const { toPlay } = current
  const { binding, smartBuildManifest } = toPlay
  const log = logFor(binding.controlId)
  log('Preprocess play game start...', { isLoading: known.installation.records === 'asked for' })
  const playAndNote: ExecuteFn = async (request) => {
    const started = await engine.actionApis.doExecute(request)
    if (isRight(started) && channel) await engine.studio.notePlay(binding, channel.id)
    return started
  }
  const execute = createBehaviorOverride(playAndNote, tools.actionOverride)
  if (isLeft(execute)) return execute
  const launchArgument = await findLaunchArguments(tools, toPlay, log)
  log('execute...')
  const started = await execute.right({
    binding,
    entryPoint: smartBuildManifest?.default_launch_process.entry_point,
    launchArgument,
    envVars: makePlayEnvironment(known.installation, engine.studio.userId),
  })
  log('execute finish')
  return started
}

/** Names the missing program as its build does. Null for any other failure. */
function findMissingFile(failure: unknown): string | null {
  if (!SpawnerError.codec.is(failure) || failure.load.data.type !== 'missingFile') return null
  const { control, entryPoint } = (failure.load.data.payload ?? {}) as {
    control?: { appDirectory?: string }
    entryPoint?: string
  }
  return control?.appDirectory && entryPoint ? `${control.appDirectory}\\${entryPoint}` : ''
}

/** By build: the member has been told once that the program is missing. */
const missingBefore = new Set<string>()

/** An installer says that it verifies a moment after it was asked. */
const VERIFY_BEGINS_MS = 6000

async function recover({ known, engine, ask, wishToPlay }: CardTools, entryFile: string): Promise<void> {
  const { current, target } = known.installation
  if (!current) return
  const { binding } = current.toPlay
  const { buildId } = binding.criteria
  if (missingBefore.has(buildId) && known.actions.has('verify')) {
    // Should it be missing still, the member is told again.
    missingBefore.delete(buildId)
    await engine.actionApis.doVerify({ binding })
    await sleep(VERIFY_BEGINS_MS)
    if (target?.startsWith('windows::')) wishToPlay()
    return
  }
  missingBefore.add(buildId)
  await ask(({ close }) => <PlayErrorDialog entryFile={entryFile} onClose={close} />)
}

export function tellWhy({ notify }: Pick<CardTools, 'notify'>, failure: unknown): void {
  const reason = describeRefusal(failure)
  notify.warn(reason ? `The game could not be started. ${reason}` : 'The game could not be started')
}

/** The Play button. It waits until the game has started. */
export const play: CardJob = {
  gate: 'play',
  async run(tools) {
    const started = await start(tools)
    if (!isLeft(started)) return
    const entryFile = findMissingFile(started.left)
    if (entryFile === null) tellWhy(tools, started.left)
    else await recover(tools, entryFile)
  },
}

/** One more of a game that runs already. */
export const playAgain: CardJob = {
  async run(tools) {
    const started = await start(tools)
    if (isLeft(started)) tellWhy(tools, started.left)
  },
}

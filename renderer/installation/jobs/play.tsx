/** Starts the game of a card's build. */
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

/** Environment variables that every game gets. They take precedence over the member's own ones. */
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

/** The track's launch arguments replace those of the build. */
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

/** Returns the path of the missing executable, or null for any other failure. */
function findMissingFile(failure: unknown): string | null {
  if (!SpawnerError.codec.is(failure) || failure.load.data.type !== 'missingFile') return null
  const { control, entryPoint } = (failure.load.data.payload ?? {}) as {
    control?: { appDirectory?: string }
    entryPoint?: string
  }
  return control?.appDirectory && entryPoint ? `${control.appDirectory}\\${entryPoint}` : ''
}

/** Builds for which the member has already seen the message about the missing executable. */
const missingBefore = new Set<string>()

/** An installer reports that it is verifying only a moment after the request. */
const VERIFY_BEGINS_MS = 6000

async function recover({ known, engine, ask, wishToPlay }: CardTools, entryFile: string): Promise<void> {
  const { current, target } = known.installation
  if (!current) return
  const { binding } = current.toPlay
  const { buildId } = binding.criteria
  if (missingBefore.has(buildId) && known.actions.has('verify')) {
    // If the executable is still missing after this, the message shows again.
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

/** The Play button. Runs until the game has started. */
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

/** Starts another instance of a running game. */
export const playAgain: CardJob = {
  async run(tools) {
    const started = await start(tools)
    if (isLeft(started)) tellWhy(tools, started.left)
  },
}

/** Runs installed games on devkits, one at a time. */
import type { Clock } from '../../../shared/core/clock.ts'
import { splitStringWhitespaceWithIgnoreInsideDoubleQuote as splitArguments } from '../../../shared/core/command-line.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { isLeft, rightOrNull } from '../../../shared/core/result.ts'
import type {
  Launch,
  LaunchCommand,
  LaunchExit,
  LaunchExits,
  LaunchFailure,
} from '../../../shared/devkits/playstation/launcher.ts'
import { keepEnd } from '../../processes/output.ts'
import { KEPT_ERROR_OUTPUT } from '../../processes/run.ts'
import type { ProgramEnd } from '../../processes/run.ts'
import { runToolStoppably, tellTool } from '../tools/run-tool.ts'
import type { ConsoleSDK } from './sdk.ts'

/** A game that fails to load prints the reason in its first seconds. */
const LISTEN_MS = 5000
/** A second cancel within this time kills the run tool, without waiting for the devkit. */
const INSIST_MS = 300

interface LauncherEvents {
  statusChanged: Launch | null
  exit: LaunchExit
  error: LaunchFailure
}

export interface Launcher {
  readonly events: BaseAppEvent<LauncherEvents>
  getStatus(): Launch | null
  /**
   * Resolves when the game has ended, or at once if another game is running. Every outcome is published as an event.
   */
  launch(command: LaunchCommand): Promise<void>
  /** Does nothing until the game is running. */
  cancel(): void
  /** Ends the game and its run tool. Resolves once another one can be launched. */
  endNow(): Promise<void>
  /** Ends the run tool. No further game is launched. */
  stop(): Promise<void>
}

const KNOWN_CODES: Record<number, Exclude<keyof LaunchExits, 'unknown'>> = {
  240: 'loadFailedMayNeedReboot',
  241: 'loadFailed',
  242: 'exitTextSeen',
  243: 'timeout',
  244: 'killed',
  245: 'stopped',
  246: 'targetInUse',
}

/** A known exit code takes precedence over a cancel, which may have come too late. */
export function describeExit(
  exits: LaunchExits,
  { code, signal }: ProgramEnd,
  isCancelled: boolean,
): ErrorRecord {
  const known = KNOWN_CODES[code ?? 0] ?? (isCancelled ? 'stopped' : null)
  return known ? exits[known].make(null) : exits.unknown.make({ code, signal })
}

export function makeLauncher(sdk: ConsoleSDK, clock: Clock): Launcher {
  const { console: name, tools, launchExits } = sdk
  const events: Launcher['events'] = new BaseAppEvent()
  const stopping = new AbortController()
  let killing = new AbortController()
  let launching = Promise.resolve()
  let endingGames: Promise<unknown> = launching
  let status: Launch | null = null
  let cancelGame = () => {}

  events.subscribe('error', ({ command, error }) =>
    console.error(`${name}Launcher Error`, command.additionalData.gameName, error.load.sign, error.load.data),
  )
  events.subscribe('exit', ({ command, message }) =>
    console.log(
      `${name}Launcher Exit`,
      command.additionalData.gameName,
      message.load.sign,
      message.load.data,
    ),
  )

  function setStatus(next: Launch | null): void {
    status = next
    events.emit('statusChanged', next)
  }

  async function findTitle({ appDirectory }: LaunchCommand) {
    const file = await sdk.findPackage(appDirectory)
    return isLeft(file) ? file : sdk.imageInfo(file.right)
  }

  function endGame(args: string[]): void {
    const ending = tellTool(tools.ctrl, args, { clock, signal: stopping.signal })
    endingGames = Promise.all([endingGames, ending])
  }

  async function runGame(command: Launch, titleId: string): Promise<Omit<LaunchExit, 'command'>> {
    const { hostName, launchArgument } = command
    const startedAt = clock.now()
    let lastCancelAt = startedAt
    let isCancelled = false
    const said = keepEnd(KEPT_ERROR_OUTPUT)
    const listen = (piece: string) => {
      if (clock.now() - startedAt < LISTEN_MS) said.add(piece)
    }
    cancelGame = () => {
      const now = clock.now()
      const sinceLastMs = now - lastCancelAt
      // Negative if the clock was set back.
      if (sinceLastMs >= 0 && sinceLastMs < INSIST_MS) killing.abort()
      else endGame(sdk.stopGame(hostName, titleId))
      lastCancelAt = now
      isCancelled = true
    }
    const words = rightOrNull(splitArguments(launchArgument)) ?? []
    const end = await runToolStoppably(tools.run, [sdk.runOn(hostName), '/app', titleId, ...words], {
      clock,
      signal: AbortSignal.any([killing.signal, stopping.signal]),
      onOutput: listen,
      onError: listen,
    })
    cancelGame = () => {}
    const ended = isLeft(end) ? { code: end.left.errno ?? null, signal: null } : end.right
    const isWanted = isCancelled || killing.signal.aborted
    return { message: describeExit(launchExits, ended, isWanted), stdout: said.text() }
  }

  async function launchIdle(command: Launch): Promise<void> {
    const image = await findTitle(command)
    if (isLeft(image)) return void events.emit('error', { command, error: image.left })
    const { titleId } = image.right
    status = { ...command, titleId }
    const exit = await runGame(status, titleId)
    events.emit('exit', { command: status, ...exit })
  }

  return {
    events,
    getStatus: () => status,
    cancel: () => cancelGame(),
    async launch(command) {
      if (status !== null || stopping.signal.aborted) return
      killing = new AbortController()
      setStatus({ ...command })
      launching = launchIdle(command).finally(() => setStatus(null))
      await launching
    },
    async endNow() {
      // Read before the wait, so that a game that the member starts in the meantime keeps running.
      const [itsKilling, itsLaunching] = [killing, launching]
      // The game may outlive its run tool, so the devkit stops it first.
      if (sdk.stopsOnAnyDevkit) {
        cancelGame()
        await endingGames
      }
      itsKilling.abort()
      await itsLaunching
    },
    async stop() {
      stopping.abort()
      await Promise.all([launching, endingGames])
    },
  }
}

/** Installs builds on Xbox devkits. The result is read from the tool's output, since its exit code means nothing. */
import path from 'node:path'

import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { isLeft, mapLeft, right } from '../../../shared/core/result.ts'
import {
  XboxInstallRunnerXVCAmbiguous,
  XboxInstallRunnerXVCNotFoundError,
  XboxInstallUnknownError,
} from '../../../shared/devkits/xbox/errors.ts'
import type {
  XBAppInstallFailure,
  XBAppInstallLine,
  XboxInstallCommand,
  XboxInstallRunnerStatus,
  XboxInstallTold,
} from '../../../shared/devkits/xbox/records.ts'
import { makeLineReader } from '../../processes/output.ts'
import { findPackage } from '../installer/find-package.ts'
import type { InstallQueue } from '../installer/install-queue.ts'
import { makeInstallRunner } from '../installer/install-runner.ts'
import type { InstallSteps } from '../installer/install-steps.ts'
import { removeOldBuild } from '../installer/remove-old-build.ts'
import { openOperationLog } from '../tools/operation-log.ts'
import type { OperationLogs } from '../tools/operation-log.ts'
import { gameDkBinPath } from './game-dk.ts'
import { parseLine } from './install-line.ts'

/** Further unknown lines are only logged. */
const TOLD_UNKNOWN_LINES = 100

interface RunnerEvents {
  /** Null when the install has ended. */
  status: XboxInstallRunnerStatus | null
  message: XboxInstallTold<XBAppInstallLine>
  error: XboxInstallTold<ErrorRecord | XBAppInstallFailure>
}

export interface XboxInstallRunner {
  readonly events: BaseAppEvent<RunnerEvents>
  /** Null if no install is running, and until the tool reports progress. */
  getStatus(): XboxInstallRunnerStatus | null
  stop(): Promise<void>
}

interface RunnerOptions {
  queue: InstallQueue<XboxInstallCommand>
  gamedkDir: string
  logs: OperationLogs
}

/** Returns the file name, or the full path if the tool would take the name for an option. */
function nameForTool(file: string): string {
  const name = path.basename(file)
  return /^[-/]/.test(name) ? file : name
}

export function makeXboxInstallRunner({ queue, gamedkDir, logs }: RunnerOptions): XboxInstallRunner {
  const events: XboxInstallRunner['events'] = new BaseAppEvent()
  let status: XboxInstallRunnerStatus | null = null
  let hasSucceeded = false
  let unknownLines = 0

  const setStatus = (newStatus: XboxInstallRunnerStatus | null) => {
    status = newStatus
    events.emit('status', status)
  }
  const tell = (command: XboxInstallCommand, body: XBAppInstallLine) =>
    void events.emit('message', { ...command, body })
  const fail = (command: XboxInstallCommand, body: ErrorRecord | XBAppInstallFailure) => {
    const failure = { ...command, body }
    console.error('xboxRunner', failure)
    events.emit('error', failure)
  }

  function takeMeaning(command: XboxInstallCommand, meaning: XBAppInstallLine): void {
    if (meaning.t === 'install-percentage') {
      const { appDirectory, deviceAddress, versionLower, packageFullName } = command
      setStatus({ appDirectory, deviceAddress, versionLower, packageFullName, status: meaning })
    }
    if (meaning.t === 'streaming-failed' || meaning.t === 'package-not-found') fail(command, meaning)
    if (meaning.t === 'streaming-success') hasSucceeded = true
    tell(command, meaning)
  }

  function takeLine(command: XboxInstallCommand, line: string): void {
    if (queue.isForgotten(command)) return status ? setStatus(null) : undefined
    const meaning = parseLine(line)
    if (!isLeft(meaning)) {
      if (meaning.right) takeMeaning(command, meaning.right)
    } else if (++unknownLines <= TOLD_UNKNOWN_LINES) fail(command, meaning.left)
  }

  const xbapp = gameDkBinPath(gamedkDir, 'xbapp.exe')
  const steps: InstallSteps<XboxInstallCommand> = {
    label: null,
    installError: XboxInstallUnknownError,
    findPackage: ({ appDirectory }) =>
      findPackage(appDirectory, {
        extensions: ['.xvc'],
        filesOnly: false,
        missing: () => XboxInstallRunnerXVCNotFoundError.make(null),
        ambiguous: XboxInstallRunnerXVCAmbiguous.make,
        unreadable: XboxInstallUnknownError.make,
      }),
    /** A devkit rejects a build that is older than the installed one, so that one is uninstalled first. */
    async prepare(install) {
      const { versionLower, deviceAddress, packageFullName } = install.command
      if (!versionLower) return right(null)
      const args = ['/X', deviceAddress, 'uninstall', packageFullName]
      const removal = await removeOldBuild(install, { tool: xbapp, args })
      return mapLeft(removal, () => XboxInstallUnknownError.make(null))
    },
    callTool: ({ command: { appDirectory, deviceAddress }, file }) => ({
      tool: xbapp,
      args: ['/X', deviceAddress, 'install', nameForTool(file)],
      cwd: appDirectory,
    }),
    readOutput({ command }) {
      hasSucceeded = false
      unknownLines = 0
      const log = openOperationLog(logs)
      const lines = makeLineReader((line) => {
        log.write(line)
        takeLine(command, line)
      })
      return {
        onOutput: lines.read,
        end() {
          lines.end()
          return log.close()
        },
      }
    },
    judge({ command }, end) {
      if (queue.isForgotten(command)) return
      if (hasSucceeded) tell(command, { t: 'streaming-success' })
      if (isLeft(end)) fail(command, XboxInstallUnknownError.make(end.left))
    },
  }

  const { events: installs, stop } = makeInstallRunner(queue, steps, logs.clock)
  installs.subscribe('error', ({ command, body }) => fail(command, body))
  queue.events.subscribe('installingCommandChanged', (command) => {
    if (command === null) setStatus(null)
  })
  return { events, getStatus: () => status, stop }
}

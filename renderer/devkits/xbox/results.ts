/** The results of installs on Xbox devkits. The tool only prints failures, and its exit code means nothing. */
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { XBAppInstallUnknownError } from '../../../shared/devkits/xbox/errors.ts'
import { XboxInstallCommandHelper } from '../../../shared/devkits/xbox/records.ts'
import type {
  XBAppInstallFailure,
  XBAppInstallLine,
  XboxInstallCommand,
} from '../../../shared/devkits/xbox/records.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { XboxProxy } from '../../foundation/proxies/proxies.ts'
import { t } from '../../texts/texts.ts'
import { findFailureWords } from '../kit/failure-words.ts'
import type { HearResults } from '../kit/results.ts'

const { xboxInstaller } = XboxProxy

interface Words {
  deploymentName: string
  deviceDescription: string
}
type Describe = (words: Words) => string

const failures: Record<string, Describe> = {
  'streaming-failed': (words) => t('GameInstallation.Xbox.deploy.notification.streamFailed', words),
  'package-not-found': (words) => t('GameInstallation.Xbox.deploy.notification.packageNotFound', words),
  'not-forward-compatible': (words) =>
    t('GameInstallation.Xbox.deploy.notification.notForwardCompatible', words),
  'package-lower-version': ({ deploymentName, deviceDescription }) =>
    `Deploying ${deploymentName} to ${deviceDescription} failed. A higher version is installed there.`,
  XboxInstallRunnerXVCNotFoundError: (words) =>
    t('GameInstallation.Xbox.deploy.notification.xvcNotFound', words),
  XboxInstallRunnerXVCAmbiguous: ({ deploymentName, deviceDescription }) =>
    `Deploying ${deploymentName} to ${deviceDescription} failed. Found more than 1 XVC file.`,
}

const wordsOf = ({ deploymentName, appDirectory, deviceAddress }: XboxInstallCommand): Words => ({
  deploymentName: deploymentName || appDirectory,
  deviceDescription: deviceAddress,
})

/** `reason` is what the tool has printed, or an empty string. */
function describeUnknown(command: XboxInstallCommand, reason: string): string {
  const text = t('GameInstallation.Xbox.deploy.notification.unknownError', wordsOf(command))
  return reason ? `${text}: ${reason}` : text
}

interface RunningInstall {
  command: XboxInstallCommand
  /** The install has succeeded, was cancelled, or its failure has been shown. */
  isSettled: boolean
  /** The last line of the tool that the hub does not understand. */
  lastWords: string
}

const begin = (command: XboxInstallCommand): RunningInstall => ({ command, isSettled: false, lastWords: '' })

export const hearXbox: HearResults = (tell) => {
  /** Undefined until the page knows whether an install is running. */
  let running: RunningInstall | null | undefined

  function settle(command: XboxInstallCommand, failure: string | null): void {
    running ??= begin(command)
    if (failure !== null && !running.isSettled) tell({ text: failure, isDeployFailure: true })
    running.isSettled = true
  }
  function hearLine(command: XboxInstallCommand, { t: meaning }: XBAppInstallLine): void {
    if (meaning === 'streaming-success') settle(command, null)
    const describe = failures[meaning]
    if (describe) settle(command, describe(wordsOf(command)))
  }
  function hearError(command: XboxInstallCommand, error: ErrorRecord | XBAppInstallFailure): void {
    // These failures are also published as lines.
    if ('t' in error) return
    const { sign, data } = error.load
    if (sign === XBAppInstallUnknownError.signature) {
      running ??= begin(command)
      running.lastWords = String(data)
      return
    }
    const describe = failures[sign]
    settle(command, describe?.(wordsOf(command)) ?? describeUnknown(command, findFailureWords(error)))
  }

  const stops = [
    xboxInstaller.installingCommandChanged((next) => {
      if (running && !running.isSettled)
        tell({ text: describeUnknown(running.command, running.lastWords), isDeployFailure: true })
      running = next && begin(next)
    }),
    xboxInstaller.cancelPub((command) => {
      if (running && XboxInstallCommandHelper.equal(running.command, command)) running.isSettled = true
    }),
    xboxInstaller.message(({ body, ...command }) => hearLine(command, body)),
    xboxInstaller.error(({ body, ...command }) => hearError(command, body)),
  ]
  // The page may have been reloaded during an install.
  xboxInstaller.getReadonlyQueue().then(([first]) => {
    if (running === undefined) running = first ? begin(first) : null
  }, reportTo('[devkits] / xbox results'))
  return () => stops.forEach((stop) => stop())
}

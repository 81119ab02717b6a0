/** The results of installs and launches on both consoles. The PS4 uses the texts of the PS5. */
import { anyRecord, decode } from '../../../shared/core/codec.ts'
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { rightOrNull } from '../../../shared/core/result.ts'
import type { InstallerChannels, InstallProgress } from '../../../shared/devkits/installer.ts'
import type { Launch, LaunchExit, LauncherChannels } from '../../../shared/devkits/playstation/launcher.ts'
import type { MainService } from '../../foundation/bridge/main-service.ts'
import { t } from '../../texts/texts.ts'
import { describeInstallFailure, findLastWords } from '../kit/results.ts'
import type { DevkitResult, HearResults } from '../kit/results.ts'

interface ConsoleInstall {
  hostName: string
  appDirectory: string
  additionalData: { gameName: string }
}

interface ConsoleResults<Command> {
  console: 'PS4' | 'PS5'
  installer: MainService<InstallerChannels<Command, InstallProgress>>
  launcher: MainService<LauncherChannels>
  /** Whether the member has cancelled the install. */
  isCancelled?(command: Command): Promise<boolean>
}

interface Words {
  gameName: string
  appDirectory: string
  hostName: string
  appName: string
}

const wordsOf = (
  { hostName, appDirectory, additionalData: { gameName } }: ConsoleInstall | Launch,
  appName: string,
): Words => ({ gameName, appDirectory, hostName, appName })

function describeInstallError(error: ErrorRecord, words: Words): DevkitResult {
  const { sign } = error.load
  if (sign.endsWith('FindPkgMissing'))
    return { text: t('GameInstallation.PS5.deploy.notification.pkgMissing', words) }
  if (sign.endsWith('FindPkgAmbiguous'))
    return { text: t('GameInstallation.PS5.deploy.notification.pkgAmbiguous', words) }
  return {
    text: t('GameInstallation.PS5.deploy.notification.unknownError', words),
    details: describeInstallFailure(error, words.gameName, 'prosperoLog'),
  }
}

function describeLaunchError({ load: { sign } }: ErrorRecord, words: Words): string {
  if (sign.endsWith('FindPkgMissing')) return t('GameInstallation.PS5.launch.notification.pkgMissing', words)
  if (sign.endsWith('FindPkgAmbiguous'))
    return t('GameInstallation.PS5.launch.notification.pkgAmbiguous', words)
  if (sign.endsWith('PubCmdImageInfoUnknownError'))
    return t('GameInstallation.PS5.launch.notification.pubCmdImageInfoError', words)
  return t('GameInstallation.PS5.launch.notification.unknownError', words)
}

/** By the last part of the error's name. A game that was stopped has no text. */
const EXITS: Record<string, (words: Words) => string> = {
  Timeout: (words) => t('GameInstallation.PS5.launch.notification.timeout', words),
  ExitTextSeen: (words) => t('GameInstallation.PS5.launch.notification.exitTextSeen', words),
  TargetInUse: (words) => t('GameInstallation.PS5.launch.notification.targetInUse', words),
  LoadFailedMayNeedReboot: (words) =>
    t('GameInstallation.PS5.launch.notification.loadFailedMayNeedReboot', words),
  LoadFailed: (words) => t('GameInstallation.PS5.launch.notification.loadFailed.main', words),
  UnknownError: (words) => t('GameInstallation.PS5.launch.notification.unknownError', words),
}

/** True if the player has left the game. */
const hasEndedWell = ({ load: { data } }: ErrorRecord) => rightOrNull(decode(anyRecord, data))?.['code'] === 0

/** Returns the messages in the order in which they are shown. */
function describeExit({ message, stdout }: LaunchExit, words: Words): string[] {
  if (hasEndedWell(message)) return []
  const kind = message.load.sign.replace(/^PS\dLaunch/, '')
  const text = EXITS[kind]?.(words)
  if (!text) return []
  const explanation = kind === 'LoadFailed' ? findLastWords(stdout) : ''
  return explanation
    ? [text, t('GameInstallation.PS5.launch.notification.loadFailed.explanation', { explanation })]
    : [text]
}

export const hearConsole =
  <Command extends ConsoleInstall>({
    console,
    installer,
    launcher,
    isCancelled = async () => false,
  }: ConsoleResults<Command>): HearResults =>
  (show, appName) => {
    const tell = ({ text, ...result }: DevkitResult) =>
      show({ ...result, text: text.replace(/^PS5/, console) })

    async function tellUnlessCancelled(command: Command, error: ErrorRecord): Promise<void> {
      // If the request fails, the install counts as not cancelled.
      if (await isCancelled(command).catch(() => false)) return
      tell({ ...describeInstallError(error, wordsOf(command, appName)), isDeployFailure: true })
    }

    const stops = [
      installer.onMessage(({ command, body }) => {
        if (body.type !== 'install-success') return
        const text = t('GameInstallation.PS5.deploy.notification.success', wordsOf(command, appName))
        tell({ text, isSuccess: true })
      }),
      installer.onError(({ command, body }) => void tellUnlessCancelled(command, body)),
      launcher.onError(({ command, error }) =>
        tell({ text: describeLaunchError(error, wordsOf(command, appName)) }),
      ),
      launcher.onExit((exit) => {
        for (const text of describeExit(exit, wordsOf(exit.command, appName))) tell({ text })
      }),
    ]
    return () => stops.forEach((stop) => stop())
  }

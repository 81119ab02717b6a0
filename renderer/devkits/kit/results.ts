/**
 * The results of installs and launches. Each platform describes its own results, and `DevkitResultsProvider` shows
 * them.
 */
import type { ErrorRecord } from '../../../shared/core/errors.ts'
import { anyRecord, decode } from '../../../shared/core/codec.ts'
import type { Unsubscribe } from '../../../shared/core/events.ts'
import { rightOrNull } from '../../../shared/core/result.ts'
import type { InstallerChannels, InstallProgress } from '../../../shared/devkits/installer.ts'
import type { MainService } from '../../foundation/bridge/main-service.ts'
import type { ToastDetails } from '../../foundation/overlay/overlay.ts'

export interface DevkitResult {
  text: string
  isSuccess?: boolean
  /** The build was not installed, so the message stays until the member closes it. */
  isDeployFailure?: boolean
  details?: ToastDetails | undefined
}

/** `appName` is the hub's own name, as used in the texts. */
export type HearResults = (tell: (result: DevkitResult) => void, appName: string) => Unsubscribe

const SHOWN_LINES = 4
const SHOWN_CHARACTERS = 400

/** Returns the last lines of a tool's output, which say why it has failed, without those of a progress bar. */
export const findLastWords = (log: string): string =>
  log
    .split(/\r?\n/)
    .filter((line) => /[a-z]{2}/i.test(line))
    .map((line) => line.replace(/^=+/, ''))
    .slice(-SHOWN_LINES)
    .join('\n')
    .slice(-SHOWN_CHARACTERS)

/** The details of a failed install: the tool's exit code and its last lines. */
export function describeInstallFailure(
  { load }: ErrorRecord,
  game: string,
  logField: 'adbLog' | 'prosperoLog',
): ToastDetails | undefined {
  const { code, [logField]: log } = rightOrNull(decode(anyRecord, load.data)) ?? {}
  const errorText = typeof log === 'string' ? findLastWords(log) : ''
  return game !== '' && typeof code === 'number' && errorText !== ''
    ? { game, errorCode: String(code), errorText }
    : undefined
}

interface InstallTexts<Command, Words> {
  /** `gameName` is the name under which members know the build. */
  wordsOf(command: Command, appName: string): Words
  success(words: Words): string
  /** For a build folder without a package. `ambiguous` is for one with several. */
  missing(words: Words): string
  ambiguous(words: Words): string
  unknown(words: Words): string
}

/**
 * For platforms that install builds but do not launch them. The names of their errors end with what is wrong with the
 * package.
 */
export const hearInstalls =
  <Command, Words extends { gameName: string }>(
    {
      onMessage,
      onError,
    }: Pick<MainService<InstallerChannels<Command, InstallProgress>>, 'onMessage' | 'onError'>,
    texts: InstallTexts<Command, Words>,
  ): HearResults =>
  (tell, appName) => {
    function describe(error: ErrorRecord, words: Words): DevkitResult {
      const { sign } = error.load
      if (sign.endsWith('Missing')) return { text: texts.missing(words) }
      if (sign.endsWith('Ambiguous')) return { text: texts.ambiguous(words) }
      return { text: texts.unknown(words), details: describeInstallFailure(error, words.gameName, 'adbLog') }
    }
    const stops = [
      onMessage(({ command, body }) => {
        if (body.type === 'install-success')
          tell({ text: texts.success(texts.wordsOf(command, appName)), isSuccess: true })
      }),
      onError(({ command, body }) =>
        tell({ ...describe(body, texts.wordsOf(command, appName)), isDeployFailure: true }),
      ),
    ]
    return () => stops.forEach((stop) => stop())
  }

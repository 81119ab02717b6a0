import { isErrorRecord } from '../../../shared/core/errors.ts'
import { DMLoadErrorTypes } from '../../../shared/installers/store-errors.ts'
import { setAside } from '../../files/set-aside.ts'
import type { Shell } from '../../shell/shell.ts'
import type { DownloadInstallationDirectories } from './installation-directories.ts'
import { diskSpaceLog } from './log.ts'

interface StartOverOptions {
  directories: Pick<DownloadInstallationDirectories, 'loadFromStorage'>
  file: string
  productName: string
  shell: Pick<Shell, 'exit' | 'messageBox'>
}

const { cannotReadFile, unknown } = DMLoadErrorTypes

/** A file that another program has locked is not damaged, so it only has to be read again. */
const isLocked = (error: unknown): boolean =>
  error instanceof Error &&
  isErrorRecord(error.cause) &&
  ([cannotReadFile, unknown] as unknown[]).includes(error.cause.load.data)

/** The hub cannot start without the list. If it cannot be read, the member decides whether to start over without it. */
export async function loadOrStartOver(options: StartOverOptions): Promise<void> {
  const { directories, file, productName, shell } = options
  try {
    return await directories.loadFromStorage()
  } catch (error) {
    diskSpaceLog.error('loadFromStorage', { error })
    const remedy = isLocked(error) ? 'Try again' : 'Start over'
    const answer = await shell.messageBox({
      type: 'error',
      title: `Unable to initialize ${productName}`,
      message: `UnexpectedError The list of your installation folders cannot be read:\n${file}\n\n${explain(error)}`,
      // Closing the dialog counts as pressing its first button.
      buttons: ['Quit', remedy],
    })
    if (answer !== 1) shell.exit(1)
    if (!isLocked(error)) diskSpaceLog.debug('startOver', { aside: await setAside(file) })
  }
  return loadOrStartOver(options)
}

const explain = (error: unknown): string =>
  isLocked(error)
    ? 'Another program may be using it.'
    : 'You can start over with the default folder. A copy of the file is kept beside it, and your builds stay.'

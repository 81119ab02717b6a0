/** Opens the system's file dialogs over the page that asks for them. */
import path from 'node:path'

import { ShellDialogBridgeChannels } from '../../../shared/frame/shell-dialogs.ts'
import { writeFileSafely } from '../../files/write-file.ts'
import type { Shell } from '../../shell/shell.ts'
import type { Feature } from '../hub.ts'
import { partLog } from '../logs/logs.ts'

const log = partLog('ShellDialog')

async function save(shell: Shell, file: string, text: string): Promise<void> {
  try {
    await writeFileSafely(file, text)
  } catch (error) {
    log.error('saveText', { error })
    const message = `The file could not be saved:\n${file}`
    await shell.messageBox({ type: 'error', message, buttons: ['OK'] })
  }
}

export const shellDialogsFeature: Feature = {
  name: 'shell dialogs',
  channels: [ShellDialogBridgeChannels],
  start({ bridge, shell }) {
    bridge.bindEndpoints(ShellDialogBridgeChannels, {
      showOpenDialogSync: async (options, page) => (await shell.openDialog(page, options)) ?? null,
      async saveText({ fileName, text }, page) {
        // The page may suggest a file name, but must not choose the folder.
        const chosen = await shell.saveDialog(page, { defaultPath: path.win32.basename(fileName) })
        if (chosen) await save(shell, path.resolve(chosen), text)
        return null
      },
    })
  },
}

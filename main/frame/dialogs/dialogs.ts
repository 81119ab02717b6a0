/** The system's own choosers, opened over the page that asks. */
import { ShellDialogBridgeChannels } from '../../../shared/frame/shell-dialogs.ts'
import type { Feature } from '../hub.ts'

export const shellDialogsFeature: Feature = {
  name: 'shell dialogs',
  channels: [ShellDialogBridgeChannels],
  start({ bridge, shell }) {
    bridge.bindEndpoints(ShellDialogBridgeChannels, {
      showOpenDialogSync: async (options, page) => (await shell.openDialog(page, options)) ?? null,
    })
  },
}

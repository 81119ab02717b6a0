import path from 'node:path'

import { OwnWindowChannels } from '../../../shared/frame/own-window.ts'
import type { Feature } from '../hub.ts'
import { appActions } from './app-actions.ts'
import { uiWrapper } from './ui-wrapper.ts'

export const trayFeature: Feature = {
  name: 'tray',
  async start(hub) {
    const { appVars, bridge, shell } = hub
    const { showWindow } = hub.use(uiWrapper)
    const { quitApp } = hub.use(appActions)
    const remove = await shell.tray({
      tooltip: appVars.vars.PRODUCT_NAME,
      macTemplate: path.join(shell.paths.app, 'images', 'IconTemplate.png'),
      menu: [
        { label: 'Open', click: showWindow },
        { label: 'Exit', click: () => void quitApp() },
      ],
      click: showWindow,
    })
    if (!remove) return
    hub.onStop(remove)
    bridge.makeIpcSyncObjectProvider(OwnWindowChannels.nimbrelApplicationTray, true)
  },
}

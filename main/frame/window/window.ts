/** The hub's window, and what the member and the page can do with the hub through it. */
import { AppActionsChannels } from '../../../shared/frame/app-actions.ts'
import { OwnWindowChannels } from '../../../shared/frame/own-window.ts'
import type { ShellWindow } from '../../shell/shell.ts'
import { AutostartFns } from '../autostart/autostart.ts'
import { logPlace } from '../logs/log-place.ts'
import type { Feature, Hub } from '../hub.ts'
import { checkFirstLaunch } from '../logs/logs.ts'
import { applicationLog } from '../logs/application-log.ts'
import { appActions, makeAppActions, makeAppActionsMainIpc } from './app-actions.ts'
import type { AppActions } from './app-actions.ts'
import { makeOwnWindowMainIpc } from './own-window.ts'
import { makeRunningWork, runningWork } from './running-work.ts'
import { UIWrapper, uiWrapper } from './ui-wrapper.ts'

export { runningWork } from './running-work.ts'
export { trayFeature } from './tray.ts'
export { uiWrapper } from './ui-wrapper.ts'

/** Attached to every window, including one that replaces a crashed one. */
function attachHandlers(
  hub: Hub,
  window: ShellWindow,
  actions: AppActions,
  announceLaunch: () => void,
): void {
  const isDevelopment = hub.appVars.vars.DIRECTIVE_DEVELOPMENT_MODE
  if (isDevelopment) window.setContextMenu([{ label: 'Inspect element', click: window.openDevTools }])
  window.on('loaded', () => {
    if (isDevelopment) window.openDevTools()
    announceLaunch()
  })
  window.onCloseRequest(() => {
    if (hub.isQuitting()) return 'close'
    void actions.quitApp()
    return 'keep'
  })
  window.on('focus', () => applicationLog.debug('onFocus', 'mainWindow on focus'))
  window.on('hide', () => applicationLog.debug('onHide', 'mainWindow hide on tray'))
}

/** The page loads while later services are still starting. Its early requests wait for them. */
export const windowFeature: Feature = {
  name: 'window',
  channels: [OwnWindowChannels, AppActionsChannels],
  start(hub) {
    const { bridge, provide, shell } = hub
    const ui = provide(uiWrapper, UIWrapper.init(hub))
    const work = provide(runningWork, makeRunningWork())
    const actions = provide(appActions, makeAppActions({ hub, ui, work }))
    const { launchPublisher } = makeAppActionsMainIpc(bridge, actions)
    makeOwnWindowMainIpc({ bridge, ui, close: () => void actions.quitApp() })

    const { folder } = hub.use(logPlace)
    const announceLaunch = () =>
      launchPublisher.sendToAll(checkFirstLaunch(folder) ? 'first_launch' : 'launch')
    ui.events.subscribe('windowCreated', (window) => attachHandlers(hub, window, actions, announceLaunch))
    // Some stop steps take seconds, during which a visible window would still accept clicks.
    hub.onStop(() => ui.window?.hide(), { hidesWindow: true })
    ui.createWindow({ isSilent: AutostartFns.isSilentStart(shell) })
  },
}

/** Actions that concern the whole hub, such as quitting it. */
import { AppActionsChannels } from '../../../shared/frame/app-actions.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import type { Publisher } from '../../bridge/publisher.ts'
import { service } from '../hub.ts'
import type { Hub } from '../hub.ts'
import { chooseQuitMessage } from './quit-messages.ts'
import type { RunningWork } from './running-work.ts'
import type { UIWrapper } from './ui-wrapper.ts'

const BUTTONS = ['Cancel', 'Quit']

export interface AppActions {
  /** Quits the hub. Asks the member first if that would interrupt an install. */
  quitApp(): Promise<void>
  /** Whether a quit would interrupt an install, a download or an upload. */
  isBusy(): boolean
  openPath(path: string): void
  /** Reloads the page; the process keeps running. */
  relaunchApp(): void
}

export const appActions = service<AppActions>('app actions')

interface AppActionsOptions {
  hub: Pick<Hub, 'appVars' | 'guardQuit' | 'requestQuit' | 'shell'>
  ui: UIWrapper
  work: RunningWork
}

export function makeAppActions({ hub, ui, work }: AppActionsOptions): AppActions {
  const { appVars, shell } = hub
  let question: Promise<boolean> | null = null

  async function ask(): Promise<boolean> {
    const hasEasterEgg = appVars.vars.NIMBREL_ENABLE_EASTER_EGG === 'true'
    const message = [...work.listLosses(), chooseQuitMessage(hasEasterEgg, Math.random())].join(' ')
    const answer = await shell.messageBox({ type: 'info', message, buttons: BUTTONS })
    return BUTTONS[answer] === 'Quit'
  }

  /** Shows only one question, even if the member asks to quit again while it is open. */
  async function mayInterrupt(): Promise<boolean> {
    question ??= ask()
    try {
      return await question
    } finally {
      question = null
    }
  }

  hub.guardQuit(() => !work.isAnyRunning() || mayInterrupt())

  return {
    quitApp: hub.requestQuit,
    isBusy: work.isAnyRunning,
    openPath: (path) => shell.showInFolder(path),
    relaunchApp: () => void ui.window?.load().catch(console.error),
  }
}

type LaunchPublisher = Publisher<'first_launch' | 'launch'>

export function makeAppActionsMainIpc(
  bridge: MainBridge,
  actions: AppActions,
): { launchPublisher: LaunchPublisher } {
  bridge.bindEndpoints(AppActionsChannels, {
    async quit() {
      await actions.quitApp()
      return null
    },
    isBusy: actions.isBusy,
    openPath(path) {
      actions.openPath(path)
      return null
    },
    relaunch() {
      actions.relaunchApp()
      return null
    },
  })
  return { launchPublisher: bridge.makePublisher(AppActionsChannels.onLaunch) }
}

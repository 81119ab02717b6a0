/** Owns the hub's only window, which shows the whole interface, and replaces it when its page crashes. */
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { sleep } from '../../../shared/core/clock.ts'
import type { ShellWindow } from '../../shell/shell.ts'
import { service } from '../hub.ts'
import type { Hub } from '../hub.ts'
import { makeRecovery } from './recovery.ts'
import { applicationLog } from '../logs/application-log.ts'

const BACKGROUND = '#333333'

export interface UIWrapper {
  readonly events: BaseAppEvent<{ windowCreated: ShellWindow; windowDestroyed: ShellWindow }>
  /** Null while there is no window, for example after a crash. */
  readonly window: ShellWindow | null
  /** A silent window stays hidden even after its page has loaded. */
  createWindow(options?: { isSilent?: boolean }): ShellWindow
  createWindowIfNotSpawned(): ShellWindow | undefined
  destroyCurrentWindow(): void
  /** Shows and focuses the window, whatever its state. Opens a new one if there is none. */
  showWindow(): void
}

export const uiWrapper = service<UIWrapper>('window')

type UIWrapperOptions = Pick<Hub, 'appVars' | 'isQuitting' | 'machine' | 'quit' | 'shell'>

function init({ appVars, isQuitting, machine, quit, shell }: UIWrapperOptions): UIWrapper {
  const recovery = makeRecovery(machine.clock)
  const events: UIWrapper['events'] = new BaseAppEvent()
  let current: ShellWindow | null = null

  function destroyCurrentWindow(): void {
    const window = current
    if (!window) return
    current = null
    window.destroy()
    events.emit('windowDestroyed', window)
  }

  async function replaceWindow(): Promise<void> {
    applicationLog.error('crashed', 'The page is gone')
    destroyCurrentWindow()
    if (isQuitting()) return
    const pauseMs = recovery.nextPauseMs()
    if (pauseMs === null && !(await mayTryAgain())) return quit()
    if (pauseMs) await sleep(pauseMs, machine.clock)
    if (!isQuitting()) createWindowIfNotSpawned()
  }

  /** Asks the member whether to open another window, since installs also continue without one. */
  async function mayTryAgain(): Promise<boolean> {
    const { PRODUCT_NAME } = appVars.vars
    const message = `The window of ${PRODUCT_NAME} has closed unexpectedly several times in a row.`
    const buttons = ['Quit', 'Try again']
    const answer = await shell.messageBox({ type: 'error', title: PRODUCT_NAME, message, buttons })
    return buttons[answer] === 'Try again'
  }

  function createWindow({ isSilent = false } = {}): ShellWindow {
    destroyCurrentWindow()
    const window = shell.createWindow({ show: false, background: BACKGROUND })
    const ifCurrent = (work: () => void) => () => {
      if (current === window) work()
    }
    current = window
    window.on('loaded', () => {
      if (isSilent) return
      window.show()
      window.focus()
    })
    window.on('closed', ifCurrent(destroyCurrentWindow))
    window.on(
      'crashed',
      ifCurrent(() => void replaceWindow().catch(console.error)),
    )
    window.load().catch((error: unknown) => {
      applicationLog.error('load', { error })
      console.error(error)
    })
    events.emit('windowCreated', window)
    return window
  }

  const createWindowIfNotSpawned = () => (current ? undefined : createWindow())

  return {
    events,
    get window() {
      return current
    },
    createWindow,
    createWindowIfNotSpawned,
    destroyCurrentWindow,
    showWindow() {
      if (isQuitting()) return
      createWindowIfNotSpawned()
      if (!current?.state().visible) current?.show()
      current?.focus()
    },
  }
}

export const UIWrapper = { init }

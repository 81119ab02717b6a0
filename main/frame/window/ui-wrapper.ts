/** Owns the hub's one window, which draws the whole interface, and replaces it when its page is gone. */
import { BaseAppEvent } from '../../../shared/core/events.ts'
import type { Shell, ShellWindow } from '../../shell/shell.ts'
import { service } from '../hub.ts'
import { log } from '../logs/application-log.ts'

const BACKGROUND = '#333333'

export interface UIWrapper {
  readonly events: BaseAppEvent<{ windowCreated: ShellWindow; windowDestroyed: ShellWindow }>
  /** Null between the end of one window and the next. */
  readonly window: ShellWindow | null
  /** A silent window stays hidden after its page has loaded. */
  createWindow(options?: { isSilent?: boolean }): ShellWindow
  createWindowIfNotSpawned(): ShellWindow | undefined
  destroyCurrentWindow(): void
  /** Brings the window before the member, whatever state it is in. */
  showWindow(): void
}

export const uiWrapper = service<UIWrapper>('window')

interface UIWrapperOptions {
  shell: Shell
  isQuitting(): boolean
}

function init({ shell, isQuitting }: UIWrapperOptions): UIWrapper {
  const events: UIWrapper['events'] = new BaseAppEvent()
  let current: ShellWindow | null = null

  function destroyCurrentWindow(): void {
    const window = current
    if (!window) return
    current = null
    window.destroy()
    events.emit('windowDestroyed', window)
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
      ifCurrent(() => {
        log.error('crashed', 'The page is gone')
        if (!isQuitting()) createWindow()
      }),
    )
    window.load().catch((error: unknown) => {
      log.error('load', { error })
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

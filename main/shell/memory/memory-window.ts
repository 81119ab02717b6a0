import type { PageShell } from '../../../shared/bridge/page-shell.ts'
import type { MessageDesk } from '../common/message-channel.ts'
import type { Recorder } from '../common/recorder.ts'
import { makeWindowEvents } from '../common/window-events.ts'
import { makeWindowState } from '../common/window-state.ts'
import type { ListedWindow } from '../common/window-list.ts'
import { makeMemoryPage, type MemoryPage } from './memory-page.ts'

export interface MemoryWindow extends ListedWindow {
  readonly memoryPage: MemoryPage
  crash(): void
}

interface WindowParts {
  id: number
  isShown: boolean
  desk: MessageDesk
  recorder: Recorder
  /** Runs the scripts that the test has set for every page. */
  runScripts(page: PageShell): void
}

export function makeMemoryWindow({ id, isShown, desk, recorder, runScripts }: WindowParts): MemoryWindow {
  const { note } = recorder
  const { emit, mayClose, on, onCloseRequest } = makeWindowEvents()
  const moves = makeWindowState((event) => {
    note(event)
    emit(event)
  })
  const memoryPage = makeMemoryPage(id, desk)
  let isClosed = false
  if (isShown) moves.show()

  async function load(): Promise<void> {
    note('load')
    await Promise.resolve()
    assertOpen()
    memoryPage.begin()
    const page = memoryPage.connect()
    if (page) runScripts(page)
    await Promise.resolve()
    assertOpen()
    emit('loaded')
  }

  function assertOpen(): void {
    if (isClosed) throw new Error('The window is closed')
  }

  function destroy(): void {
    if (isClosed) return
    isClosed = true
    memoryPage.end()
    emit('closed')
  }

  return {
    ...moves,
    page: memoryPage.page,
    memoryPage,
    on,
    onCloseRequest,
    load,
    destroy,
    isClosed: () => isClosed,
    pressClose() {
      if (mayClose()) destroy()
    },
    crash() {
      memoryPage.end()
      emit('crashed')
    },
    center: () => note('center'),
    setSize: (width, height) => note('size', { width, height }),
    setMinimumSize: (width, height) => note('minimumSize', { width, height }),
    setMaximumSize: (width, height) => note('maximumSize', { width, height }),
    setResizable: (isResizable) => note('resizable', isResizable),
    openDevTools: (at) => note('devTools', at),
    setContextMenu: (entries) => note('contextMenu', entries),
  }
}

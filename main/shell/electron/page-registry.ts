import type { BrowserWindow, IpcMain, IpcMainEvent, IpcMainInvokeEvent, WebContents } from 'electron'
import type { MessageDesk, PageReply } from '../common/message-channel.ts'
import { makeOpenPage, type OpenPage } from '../common/open-page.ts'
import type { Page } from '../shell.ts'
import type { IpcName } from './ipc-names.ts'
import { ELECTRON_PAGE_ORIGIN } from './page-address.ts'

type IpcEvent = IpcMainEvent | IpcMainInvokeEvent

interface RegisteredPage extends OpenPage {
  window: BrowserWindow
}

/** The hub's own windows and their pages. The main process answers no other pages. */
export interface PageRegistry {
  add(window: BrowserWindow): Page
  callerOf(event: IpcEvent): OpenPage | null
  pages(): Page[]
  windowOf(page: Page): BrowserWindow | undefined
}

export function makePageRegistry(): PageRegistry {
  const registered = new Map<WebContents, RegisteredPage>()

  function add(window: BrowserWindow): Page {
    const contents = window.webContents
    const push: IpcName = 'hub:push'
    const openPage = makeOpenPage(contents.id, (name, text) => {
      if (!contents.isDestroyed()) contents.send(push, name, text)
    })
    registered.set(contents, { ...openPage, window })
    contents.on('render-process-gone', openPage.end)
    contents.once('destroyed', () => {
      registered.delete(contents)
      openPage.end()
    })
    return openPage.page
  }

  return {
    add,
    callerOf: (event) => (isTopPage(event) ? (registered.get(event.sender) ?? null) : null),
    pages: () => [...registered.values()].map(({ page }) => page),
    windowOf: (page) => [...registered.values()].find((entry) => entry.page === page)?.window,
  }
}

function isTopPage({ senderFrame: frame }: IpcEvent): boolean {
  return frame !== null && frame.parent === null && frame.origin === ELECTRON_PAGE_ORIGIN
}

const REFUSED: PageReply = { error: "Only the hub's own page may ask this" }

/** Connects the message desk to Electron's IPC channels. */
export function listenToPages(ipcMain: IpcMain, { callerOf }: PageRegistry, desk: MessageDesk): void {
  const on = (name: IpcName, listener: (event: IpcMainEvent, ...texts: string[]) => void) =>
    void ipcMain.on(name, listener)
  const call: IpcName = 'hub:call'

  on('hub:begin', (event) => callerOf(event)?.begin())
  on('hub:send', (event, name = '', text = 'null') => {
    const caller = callerOf(event)
    if (caller) desk.receive(name, text, caller.page)
  })
  on('hub:read', (event, name = '') => {
    event.returnValue = callerOf(event) ? desk.readSync(name) : REFUSED
  })
  ipcMain.handle(call, async (event, name: string, text: string): Promise<PageReply> => {
    const caller = callerOf(event)
    return caller ? desk.answer(name, text, caller.page) : REFUSED
  })
}

/**
 * Runs in the hub's page before the page's own scripts, sandboxed and isolated, and adds `window.hubShell`.
 * This must stay one file without imports, since a sandboxed preload can load only Electron.
 */
import type * as Electron from 'electron'
import type { PageShell } from '../../../shared/bridge/page-shell.ts'
import type { PageReply } from '../common/message-channel.ts'
import type { IpcName } from './ipc-names.ts'

const { contextBridge, ipcRenderer, webUtils } = require('electron') as typeof Electron

const BEGIN: IpcName = 'hub:begin'
const CALL: IpcName = 'hub:call'
const READ: IpcName = 'hub:read'
const SEND: IpcName = 'hub:send'
const PUSH: IpcName = 'hub:push'

type Listener = (value: unknown) => void

const listeners = new Map<string, Set<Listener>>()

function toText(value: unknown): string {
  return JSON.stringify(value ?? null) ?? 'null'
}

function open(reply: PageReply): unknown {
  if ('error' in reply) throw new Error(reply.error)
  return JSON.parse(reply.text)
}

function hear(name: string, text: string): void {
  const heard = [...(listeners.get(name) ?? [])]
  heard.forEach((listener) => {
    try {
      listener(JSON.parse(text))
    } catch (error) {
      console.error(error)
    }
  })
}

const hubShell: PageShell = {
  invoke: async (name, value) => open((await ipcRenderer.invoke(CALL, name, toText(value))) as PageReply),
  readSync: (name) => open(ipcRenderer.sendSync(READ, name) as PageReply),
  send: (name, value) => ipcRenderer.send(SEND, name, toText(value)),
  on(name, listener) {
    const ofName = listeners.get(name) ?? new Set()
    listeners.set(name, ofName.add(listener))
    return () => void ofName.delete(listener)
  },
  pathForFile: async (file) => webUtils.getPathForFile(file as File),
}

// Comes first, so that the main process drops the subscriptions of the previous document.
ipcRenderer.send(BEGIN)
ipcRenderer.on(PUSH, (_event, name: string, text: string) => hear(name, text))
contextBridge.exposeInMainWorld('hubShell', hubShell)

/**
 * A whole hub with the heap settings of its real entries. Its page is the process that started it, and the page's
 * texts come in one piece, as they do in Electron.
 */
import { readFile } from 'node:fs/promises'
import path from 'node:path'

import { systemClock } from '../../../shared/core/clock.ts'
import { startHub } from '../../../main/start/start.ts'
import { keepHeapSmall, surviveForgottenFailures } from '../../../main/frame/this-machine.ts'
import { makeMessageDesk } from '../../../main/shell/common/message-channel.ts'
import { makeOpenPage } from '../../../main/shell/common/open-page.ts'
import { memoryShell } from '../../../main/shell/memory/memory-shell.ts'

export interface HubTask {
  folder: string
  buildVars: Record<string, string>
}

export interface FromPage {
  /** Null for what needs no answer. */
  call: number | null
  name: string
  /** A long text waits in a file. */
  content: { text: string } | { file: string }
}

export type FromHub = 'started' | { call: number; text: string } | { name: string; text: string }

const { folder, buildVars } = JSON.parse(process.argv[2]!) as HubTask
const tell = (message: FromHub) => void process.send!(message)

keepHeapSmall()
surviveForgottenFailures()
process.on('disconnect', () => process.exit())

const { page, begin } = makeOpenPage(1, (name, text) => tell({ name, text }))
const desk = makeMessageDesk(() => [page])
begin()

function answer(call: number, name: string, text: string): void {
  void desk.answer(name, text, page).then((reply) => {
    if ('error' in reply) throw new Error(reply.error)
    tell({ call, text: reply.text })
  })
}

process.on('message', ({ call, name, content }: FromPage) => {
  // Read with an encoding, a long text comes as a chain of pieces, which the first look at it would have to join.
  if ('file' in content)
    void readFile(content.file).then((bytes) => answer(call!, name, bytes.toString('latin1')))
  else if (call === null) desk.receive(name, content.text, page)
  else answer(call, name, content.text)
})

await startHub({
  shell: { ...memoryShell({ userData: path.join(folder, 'default') }), channel: desk.channel },
  machine: {
    platform: 'linux',
    arch: 'x64',
    env: { PATH: process.env['PATH'] },
    homeDir: path.join(folder, 'home'),
    clock: systemClock,
    fetch: globalThis.fetch,
    buildVars,
    desktopPauseMs: 0,
  },
})
tell('started')

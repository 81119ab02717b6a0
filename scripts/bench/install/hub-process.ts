/** A complete hub with the heap settings of the real one. The process that started it acts as its page. */
import { open } from 'node:fs/promises'
import path from 'node:path'

import { systemClock } from '../../../shared/core/clock.ts'
import { startHub } from '../../../main/start/start.ts'
import { keepHeapSmall, logUnhandledErrors } from '../../../main/frame/this-machine.ts'
import { makeMessageDesk } from '../../../main/shell/common/message-channel.ts'
import { makeOpenPage } from '../../../main/shell/common/open-page.ts'
import { memoryShell } from '../../../main/shell/memory/memory-shell.ts'

export interface HubTask {
  folder: string
  buildVars: Record<string, string>
}

export interface FromPage {
  /** Null for messages that need no answer. */
  call: number | null
  name: string
  /**
   * A file contains several calls, with the name and the text of each on separate lines. Only the last reply is
   * returned.
   */
  content: { text: string } | { file: string }
}

export type FromBenchHub = 'started' | { call: number; text: string } | { name: string; text: string }

const { folder, buildVars } = JSON.parse(process.argv[2]!) as HubTask
const tell = (message: FromBenchHub) => void process.send!(message)

keepHeapSmall()
logUnhandledErrors()
process.on('disconnect', () => process.exit())

const { page, begin } = makeOpenPage(1, (name, text) => tell({ name, text }))
const desk = makeMessageDesk(() => [page])
begin()

async function answer(name: string, text: string): Promise<string> {
  const reply = await desk.answer(name, text, page)
  if ('error' in reply) throw new Error(reply.error)
  return reply.text
}

async function answerAll(file: string): Promise<string> {
  let name: string | null = null
  let reply = ''
  for await (const line of (await open(file)).readLines()) {
    if (name !== null) reply = await answer(name, line)
    name = name === null ? line : null
  }
  return reply
}

process.on('message', async ({ call, name, content }: FromPage) => {
  if ('file' in content) tell({ call: call!, text: await answerAll(content.file) })
  else if (call === null) desk.receive(name, content.text, page)
  else tell({ call, text: await answer(name, content.text) })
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

/** Measures how long the hub itself delays the first word of the assistant's answer. */
import path from 'node:path'

import { aiChannel } from '../../shared/assistant/channels.ts'
import { startStudio } from '../../studio/studio.ts'
import { startTestHub } from '../../test/harness/hub.ts'
import type { TestHub } from '../../test/harness/hub.ts'
import { signInAs } from '../../test/harness/sign-in-as.ts'
import type { Figure } from '../bench.ts'

/**
 * Asks one question and returns the milliseconds from just before it is sent until the first piece
 * of text has been heard.
 */
async function timeFirstWord({ page }: TestHub, message: string): Promise<number> {
  // Both listeners are set up before the question is sent, so that even an immediate answer is
  // heard.
  const [pieces, finished] = [page.hear(aiChannel.onReceivedText), page.hear(aiChannel.onFinish)]
  const sentMs = performance.now()
  await page.ask(aiChannel.sendPrompt, { message, context: null })
  await pieces.until()
  const heardMs = performance.now()
  // The time has been taken already. Waiting for the end keeps this answer from overlapping with
  // the next question and slowing it down.
  await finished.until()
  pieces.stop()
  finished.stop()
  return heardMs - sentMs
}

/** A server that answers its first question and then hangs. */
const stalling = {
  id: 'stall',
  name: 'Stalling',
  transportType: 'stdio' as const,
  isEnabled: true,
  command: process.execPath,
  arguments: `${path.join(import.meta.dirname, '../../test/tools/mcp/server.mjs')} stall`,
}

/**
 * Asks all questions in one hub, and their order matters: the first answer after the start, then
 * five in normal use, then two with a hanging server connected.
 */
async function measure(): Promise<Figure[]> {
  const studio = await startStudio()
  studio.world.member('Ada Brandt', 'admin')
  const hub = await startTestHub({ studio: { buildVars: studio.hubVars } })
  try {
    await signInAs('Ada Brandt', hub.hub, studio)
    // Measured apart from the others, because it may include work that is done once, and so it has
    // a higher limit.
    const first = await timeFirstWord(hub, 'Good morning')
    const later = []
    for (const word of ['Channels', 'Versions', 'Builds', 'Disks', 'Members']) {
      later.push(await timeFirstWord(hub, `${word}?`))
    }
    // Listens before connecting, so that the change to CONNECTED can't be missed.
    const states = hub.page.hear(aiChannel.onMCPServerEvent)
    await hub.page.ask(aiChannel.addMCPServer, stalling)
    await hub.page.ask(aiChannel.connectMCPServer, stalling)
    await states.until(({ status }) => status === 'CONNECTED')
    // This question may wait for the server that hangs, up to 3500 ms. The next one has the
    // ordinary limit of 100 ms again, so the hub must not wait for that server a second time.
    const delayed = await timeFirstWord(hub, 'And now?')
    const recovered = await timeFirstWord(hub, 'Again?')
    return [
      { what: 'first word of the first answer', value: first, unit: 'ms', atMost: 250 },
      {
        what: 'first word of later answers: the slowest',
        value: Math.max(...later),
        unit: 'ms',
        atMost: 100,
      },
      { what: '… while an MCP server hangs', value: delayed, unit: 'ms', atMost: 3500 },
      { what: '… of the next answer', value: recovered, unit: 'ms', atMost: 100 },
    ]
  } finally {
    // The hub stops first, while the studio it talks to can still answer.
    await hub.stop()
    await studio.stop()
  }
}

export default [measure]

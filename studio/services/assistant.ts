/** The studio's assistant. It replies in the format of the model's own service: as a stream, and with tools. */
import { setImmediate as nextTurn } from 'node:timers/promises'

import { sleep } from '../../shared/core/clock.ts'
import { reply, streamReply } from '../http/reply.ts'
import { defineService } from '../http/service.ts'
import { perWorld } from '../world/world.ts'
import type { World } from '../world/world.ts'
import { readAsked } from './assistant-request.ts'
import { requireSignature } from './assistant-signature.ts'
import { think } from './assistant-thoughts.ts'
import type { SampleTurn } from './assistant-thoughts.ts'

/** The assistant's next turns, one for each request. If a test has not set any, the sample assistant answers. */
export const turnsOf = perWorld((): SampleTurn[] => [])

/** How many letters the assistant sends at a time, and how long it pauses before each piece. */
export const paceOf = perWorld(() => ({ letters: 12, pauseMs: 0 }))

export const assistant = defineService('assistant', {
  'POST /ai/namespaces/{namespace}/v1/messages': (call) => {
    requireSignature(call)
    const asked = readAsked(call)
    // A request without a system text only asks whether two texts belong together.
    const turn = asked.system ? (turnsOf(call.world).shift() ?? think(asked)) : 'yes'
    const id = call.world.newId('answer')
    const isStream = typeof call.body === 'object' && (call.body as { stream?: boolean }).stream
    return isStream
      ? streamReply('text/event-stream', events(id, turn, call.world))
      : reply(200, JSON.stringify(wholeMessage(id, turn)), { 'content-type': 'application/json' })
  },
})

const usage = { input_tokens: 1, output_tokens: 1 }
const emptyMessage = (id: string) => ({
  id,
  type: 'message',
  role: 'assistant',
  model: 'sample',
  content: [] as unknown[],
  stop_reason: null as string | null,
  stop_sequence: null,
  usage,
})

const blocksOf = (id: string, turn: SampleTurn) =>
  [turn]
    .flat()
    .map((part, at) =>
      typeof part === 'string'
        ? ({ type: 'text', text: part } as const)
        : ({ type: 'tool_use', id: `${id}-${at}`, name: part.tool, input: part.input } as const),
    )

const wholeMessage = (id: string, turn: SampleTurn) => ({ ...emptyMessage(id), content: blocksOf(id, turn) })

/** Sends each piece separately, as a real model does. */
const pause = (world: World) => {
  const { pauseMs } = paceOf(world)
  return pauseMs > 0 ? sleep(pauseMs, world.clock) : nextTurn()
}

async function* events(id: string, turn: SampleTurn, world: World): AsyncGenerator<string> {
  const { letters } = paceOf(world)
  const event = (type: string, data: object) =>
    `event: ${type}\ndata: ${JSON.stringify({ type, ...data })}\n\n`
  yield event('message_start', { message: emptyMessage(id) })
  for (const [index, block] of blocksOf(id, turn).entries()) {
    const delta = (change: object) => event('content_block_delta', { index, delta: change })
    if (block.type === 'text') {
      yield event('content_block_start', { index, content_block: { type: 'text', text: '' } })
      for (let at = 0; at < block.text.length; at += letters) {
        await pause(world)
        yield delta({ type: 'text_delta', text: block.text.slice(at, at + letters) })
      }
    } else {
      yield event('content_block_start', { index, content_block: { ...block, input: {} } })
      yield delta({ type: 'input_json_delta', partial_json: JSON.stringify(block.input) })
    }
    yield event('content_block_stop', { index })
  }
  yield event('message_delta', {
    delta: { stop_reason: typeof turn === 'string' ? 'end_turn' : 'tool_use', stop_sequence: null },
    usage,
  })
  yield event('message_stop', {})
}

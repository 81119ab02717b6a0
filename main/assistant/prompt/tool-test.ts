/** Members try a tool out by its name and input, without the model. */
import { anyRecord, record, text } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import { MENTION_REGEX } from '../../../shared/text/mentions.ts'

const ToolTestCodec = record({ name: text, input: anyRecord }, 'ToolTest')
export type ToolTest = TypeOf<typeof ToolTestCodec>

const COMMAND = '/kelvo_test_tool'

/** Where one stands in a name, the mention is none for most readers. */
const LINE_BREAK = /[\n\r\u2028\u2029]/g

/**
 * Null for an ordinary message, and "nothing" for a test that names no tool. What a mention quotes is no command: it
 * may come from a stranger's game.
 */
export function readToolTest(message: string): ToolTest | 'nothing' | null {
  const typed = message.replace(LINE_BREAK, ' ').replace(MENTION_REGEX, '')
  if (!typed.includes(COMMAND)) return null
  const [, given, isClosed] = typed.split('```')
  const test: unknown = given && isClosed !== undefined ? JSON.parse(given) : null
  if (!test) return 'nothing'
  if (!ToolTestCodec.is(test)) throw new Error('The test names no tool and input')
  return test
}

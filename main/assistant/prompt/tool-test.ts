/** The command with which members run a tool directly, without the model. */
import { anyRecord, record, text } from '../../../shared/core/codec.ts'
import type { TypeOf } from '../../../shared/core/codec.ts'
import { MENTION_REGEX } from '../../../shared/text/mentions.ts'

const ToolTestCodec = record({ name: text, input: anyRecord }, 'ToolTest')
export type ToolTest = TypeOf<typeof ToolTestCodec>

const COMMAND = '/kelvo_test_tool'

/** A line break in a name keeps most parsers from recognising the mention. */
const LINE_BREAK = /[\n\r\u2028\u2029]/g

/** False for a command within a longer message. It may be part of a log that the member has pasted. */
export const isTypedToolTest = (message: string): boolean => message.trimStart().startsWith(COMMAND)

/**
 * Null for an ordinary message, and "nothing" for a command that names no tool. Commands within a mention are ignored,
 * since its text may come from a stranger's game.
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

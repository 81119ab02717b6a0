/** Asks the member before the model first uses a tool that may change something. */
import { randomUUID } from 'node:crypto'

import type { ToolQuestion } from '../../../shared/assistant/channels.ts'
import { inTurn } from '../../../shared/core/in-turn.ts'
import type { McpServerSetting } from '../../../shared/frame/settings.ts'

interface ServerToolUse {
  server: McpServerSetting
  tool: string
  input: Record<string, unknown>
}

export interface ToolQuestions {
  /** Asks once for each tool of a server. Resolves with false as soon as the conversation is over. */
  mayUse(use: ServerToolUse): Promise<boolean>
  /** Ignored unless this question is still open: the member may have pressed twice. */
  answer(answer: { id: string; isAllowed: boolean }): void
  open(): ToolQuestion | null
}

const LONGEST_TEXT = 300
const LONGEST_INPUT = 2000

const shorten = (text: string, length: number): string =>
  text.length > length ? `${text.slice(0, length)}… (${text.length - length} more characters)` : text

/** These characters reverse the text after them, so the member would read something else than the tool gets. */
const showBidiControls = (text: string): string =>
  text.replace(/\p{Bidi_Control}/gu, (mark) => `\\u${mark.charCodeAt(0).toString(16).padStart(4, '0')}`)

/** Begins with the shortest fields, such as a path, so that long ones do not hide them. */
function describeInput(input: ServerToolUse['input']): string {
  const lengthOf = (value: unknown) => JSON.stringify(value).length
  const fields = Object.entries(input).toSorted(([, one], [, other]) => lengthOf(one) - lengthOf(other))
  const shortenTexts = (_key: string, value: unknown) =>
    typeof value === 'string' ? shorten(value, LONGEST_TEXT) : value
  const text = JSON.stringify(Object.fromEntries(fields), shortenTexts, 2)
  return shorten(showBidiControls(text), LONGEST_INPUT)
}

/** Keeps the questions of one conversation. Aborting the signal refuses the open one. */
export function makeToolQuestions(
  signal: AbortSignal,
  publish: (question: ToolQuestion | null) => void,
): ToolQuestions {
  const answers = new Map<string, boolean>()
  // The model may use several tools at once, but the member gets one question at a time.
  const oneByOne = inTurn()
  let open: { question: ToolQuestion; resolve(isAllowed: boolean): void } | null = null
  signal.addEventListener('abort', () => open?.resolve(false))

  async function ask({ server, tool, input }: ServerToolUse): Promise<boolean> {
    const { promise, resolve } = Promise.withResolvers<boolean>()
    const question = { id: randomUUID(), server: server.name, tool, input: describeInput(input) }
    open = { question, resolve }
    publish(question)
    const isAllowed = await promise
    open = null
    if (!signal.aborted) publish(null)
    return isAllowed
  }

  return {
    mayUse: (use) =>
      oneByOne(async () => {
        if (signal.aborted) return false
        const key = JSON.stringify([use.server.id, use.tool])
        const isAllowed = answers.get(key) ?? (await ask(use))
        answers.set(key, isAllowed)
        return isAllowed
      }),
    answer({ id, isAllowed }) {
      if (open?.question.id === id) open.resolve(isAllowed)
    },
    open: () => open?.question ?? null,
  }
}

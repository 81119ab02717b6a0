import type { Prompt } from '../../../shared/assistant/channels.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { AIRendererIPC } from '../../foundation/proxies/proxies.ts'
import { conversationSteps as steps, SILENCE } from './conversation.ts'
import type { Conversation, Vote } from './conversation.ts'
import { gatherText } from './gather-text.ts'

const main = AIRendererIPC.common

/** The page's copy of the conversation, which the main process owns. There is one answer at a time. */
export function makeTalk() {
  let now = SILENCE
  let isLoaded = false
  /** Events that arrive before this has settled belong to the deleted conversation. */
  let clearing: Promise<unknown> | null = null
  const waiting: Prompt[] = []
  const listeners = new Set<() => void>()

  function change(next: Conversation): void {
    if (!clearing) show(next)
  }
  function show(next: Conversation): void {
    now = next
    listeners.forEach((tell) => tell())
  }
  const text = gatherText((piece) => change(steps.hear(now, piece)))

  /** Other screens may ask at any time. Their questions wait until the current answer is finished. */
  function ask(prompt: Prompt): void {
    if (now.answer || !isLoaded) return void waiting.push(prompt)
    show(steps.ask(now, prompt.message))
    const send = async () => {
      await clearing
      await main.sendPrompt(prompt)
    }
    send().catch((error: unknown) => {
      reportTo('[assistant] / ask')(error)
      change(steps.finish(now, { content: '' }))
    })
  }

  function askNext(): void {
    const next = waiting.shift()
    if (next) ask(next)
  }

  async function load(): Promise<void> {
    try {
      // After a reload of the page, an answer may still be in progress. This one contains all its text so far.
      const answer = await main.getAnswerUnderWay()
      text.drop()
      change({ ...now, answer })
      // If it has ended in the meantime, the history holds it.
      const said = await main.loadChatHistory()
      change({ ...now, said })
    } finally {
      isLoaded = true
      if (!now.answer) askNext()
    }
  }

  return {
    ask,
    clear(): void {
      text.drop()
      waiting.length = 0
      show(SILENCE)
      const cleared = main.clearChatHistory().catch(reportTo('[assistant] / clear'))
      clearing = cleared
      void cleared.then(() => {
        if (clearing === cleared) clearing = null
      })
    },
    /** Stores the member's vote on an answer. */
    vote(id: string, vote: Vote): void {
      show(steps.vote(now, id, vote))
      main.updateChatHistory({ id, vote }).catch(reportTo('[assistant] / vote'))
    },

    read: () => now,
    subscribe(onChange: () => void) {
      listeners.add(onChange)
      return () => void listeners.delete(onChange)
    },
    /** Returns a function that stops listening. */
    listen() {
      const stops = [
        main.onReceivedText(text.add),
        main.onToolUseStart((use) => {
          text.flush()
          change(steps.useTool(now, use))
        }),
        main.onToolUseEnd((use) => change(steps.endTool(now, use))),
        main.onToolQuestion((question) => change(steps.askMember(now, question))),
        main.onFinish((finish) => {
          text.flush()
          change(steps.finish(now, finish))
          askNext()
        }),
      ]
      load().catch(reportTo('[assistant] / load'))
      return () => {
        stops.forEach((stop) => stop())
        text.drop()
      }
    },
  }
}

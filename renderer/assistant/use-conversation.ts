import { useEffect, useRef, useState } from 'react'

import type { Prompt } from '../../shared/assistant/channels.ts'
import { useAIAssistantUIState } from '../foundation/hooks/hooks.ts'
import { AIRendererIPC } from '../foundation/proxies/proxies.ts'
import { conversationSteps as steps, SILENCE } from './conversation.ts'

const main = AIRendererIPC.common

/** Gathers pieces of text, and hands them on at most once for each picture. */
function gatherText(onText: (text: string) => void) {
  let waiting = ''
  let frame = 0
  function flush(): void {
    cancelAnimationFrame(frame)
    frame = 0
    const text = waiting
    waiting = ''
    if (text !== '') onText(text)
  }
  return {
    add(piece: string): void {
      waiting += piece
      frame ||= requestAnimationFrame(flush)
    },
    flush,
  }
}

/** Follows the conversation as long as the tool stands in the top bar, whether its panel is open or not. */
export function useConversation(about: Omit<Prompt, 'message'>) {
  const [conversation, setConversation] = useState(SILENCE)

  function send(message: string): void {
    setConversation((now) => steps.ask(now, message))
    void main.sendPrompt({ message, ...about })
  }
  const newestSend = useRef(send)
  useEffect(() => void (newestSend.current = send))

  // Other screens offer no question while an answer is under way.
  const { updateUIState } = useAIAssistantUIState()
  const isThinking = conversation.answer?.text === ''
  const isStreaming = conversation.answer !== null && !isThinking
  useEffect(() => {
    updateUIState({ isThinking, isStreaming })
    return () => updateUIState({ isThinking: false, isStreaming: false })
  }, [updateUIState, isThinking, isStreaming])

  useEffect(() => {
    const text = gatherText((piece) => setConversation((now) => steps.hear(now, piece)))
    const stops = [
      main.onReceivedText(text.add),
      main.onToolUseStart((use) => setConversation((now) => steps.useTool(now, use))),
      main.onToolUseEnd((use) => setConversation((now) => steps.endTool(now, use))),
      main.onFinish((finish) => {
        text.flush()
        setConversation((now) => steps.finish(now, finish))
      }),
      main.onForceSendAIMessage(({ message }) => newestSend.current(message)),
    ]
    void main.loadChatHistory().then((said) => setConversation((now) => steps.load(now, said)))
    return () => {
      stops.forEach((stop) => stop())
      text.flush()
    }
  }, [])

  /** Also ends the answer that is under way, of which some pieces may still come. */
  async function clear(): Promise<void> {
    setConversation(SILENCE)
    await main.clearChatHistory()
    setConversation((now) => (now.said.length === 0 ? SILENCE : now))
  }
  return { conversation, send, clear }
}

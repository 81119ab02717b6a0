import { useEffect, useEffectEvent, useState, useSyncExternalStore } from 'react'

import type { Prompt } from '../../../shared/assistant/channels.ts'
import { useAIAssistantUIState } from '../../foundation/hooks/hooks.ts'
import { AIRendererIPC } from '../../foundation/proxies/proxies.ts'
import { makeTalk } from './make-talk.ts'

/** Follows the conversation even while the panel is closed. */
export function useConversation(about: Omit<Prompt, 'message'>) {
  const [talk] = useState(makeTalk)
  const conversation = useSyncExternalStore(talk.subscribe, talk.read)
  useEffect(() => talk.listen(), [talk])

  const ask = (message: string) => talk.ask({ message, ...about })
  const askForced = useEffectEvent(ask)
  useEffect(() => AIRendererIPC.common.onForceSendAIMessage(({ message }) => askForced(message)), [])

  // Other screens disable their button for questions while an answer is in progress.
  const { updateUIState } = useAIAssistantUIState()
  const isThinking = conversation.answer?.text === ''
  const isStreaming = conversation.answer !== null && !isThinking
  useEffect(() => {
    updateUIState({ isThinking, isStreaming })
    return () => updateUIState({ isThinking: false, isStreaming: false })
  }, [updateUIState, isThinking, isStreaming])

  return { conversation, ask, clear: talk.clear, vote: talk.vote }
}

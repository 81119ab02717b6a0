import { atom, useAtom } from 'jotai'
import type { PrimitiveAtom } from 'jotai'
import { useCallback } from 'react'

interface AIAssistantUIState {
  isFullscreen: boolean
  isOpen: boolean
  isStreaming: boolean
  isThinking: boolean
}

const aiAssistantAtom = atom<AIAssistantUIState>({
  isFullscreen: false,
  isOpen: false,
  isStreaming: false,
  isThinking: false,
})

/** `baseUrl` is the backend's address, under which the web console's pages stand. */
const corelibAtom = atom({ baseUrl: '' })

/** `updateRecord` merges a part of the record into it. */
export function useRecordAtom<Value extends object>(recordAtom: PrimitiveAtom<Value>) {
  const [record, setRecord] = useAtom(recordAtom)
  const updateRecord = useCallback(
    (change: Partial<Value>) => setRecord((current) => ({ ...current, ...change })),
    [setRecord],
  )
  return [record, setRecord, updateRecord] as const
}

/** How the assistant's panel stands, for the panel itself and for the screens that open it. */
export function useAIAssistantUIState() {
  const [uiState, setUIState, updateUIState] = useRecordAtom(aiAssistantAtom)
  return { uiState, setUIState, updateUIState }
}

/** What the older widgets need to know of the page around them. */
export function useCorelibState() {
  const [corelibState, setCorelibState, updateCorelibState] = useRecordAtom(corelibAtom)
  return { corelibState, setCorelibState, updateCorelibState }
}

/** What the member's linked Jira account may reach, as the backend lists it. */
export type LinkedAccountResources = readonly unknown[]

const linkedAccountAtom = atom<{ userId: string; resources: LinkedAccountResources | null } | null>(null)

/**
 * The resources of the given member's linked account, null until fetched. They belong to the member for whom
 * they were fetched: signing out does not reload the page, so the next member must not find them here.
 */
export function useLinkedAccountResources<Resources extends LinkedAccountResources>(userId: string) {
  const [kept, setKept] = useAtom(linkedAccountAtom)
  const resources = kept?.userId === userId ? (kept.resources as Resources | null) : null
  const setResources = useCallback(
    (next: Resources | null) => setKept({ userId, resources: next }),
    [setKept, userId],
  )
  return [resources, setResources] as const
}

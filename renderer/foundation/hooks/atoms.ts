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

/** `baseUrl` is the backend's address. The web console's pages are below it. */
const corelibAtom = atom({ baseUrl: '' })

/** Adds `updateRecord`, which changes only the given fields. */
export function useRecordAtom<Value extends object>(recordAtom: PrimitiveAtom<Value>) {
  const [record, setRecord] = useAtom(recordAtom)
  const updateRecord = useCallback(
    (change: Partial<Value>) => setRecord((current) => ({ ...current, ...change })),
    [setRecord],
  )
  return [record, setRecord, updateRecord] as const
}

/** A map that is null until its first entry is written. Every change creates a new map. */
export function useMapAtom<Value>(mapAtom: PrimitiveAtom<ReadonlyMap<string, Value> | null>) {
  const [map, setMap] = useAtom(mapAtom)
  const setEntry = useCallback(
    (id: string, value: Value) => setMap((current) => new Map(current).set(id, value)),
    [setMap],
  )
  const removeEntry = useCallback(
    (id: string) => setMap((current) => new Map([...(current ?? [])].filter(([key]) => key !== id))),
    [setMap],
  )
  return { map, setEntry, removeEntry }
}

/** Whether the assistant's panel is open and how it looks, for the panel and for the screens that open it. */
export function useAIAssistantUIState() {
  const [uiState, setUIState, updateUIState] = useRecordAtom(aiAssistantAtom)
  return { uiState, setUIState, updateUIState }
}

/** What the older widgets need to know about the page around them. */
export function useCorelibState() {
  const [corelibState, setCorelibState, updateCorelibState] = useRecordAtom(corelibAtom)
  return { corelibState, setCorelibState, updateCorelibState }
}

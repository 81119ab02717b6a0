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

/** Entries of a map that is null until the first is written. Every change makes a new map. */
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

/** State about builds on devkits, shared by distant screens. */
import { atom } from 'jotai'
import { useCallback } from 'react'

import { useMapAtom } from '../../hooks/hooks.ts'

/** Whether a build is running on a devkit. */
interface ConsoleState {
  buildId: string
  isRunning: boolean
}

const consoleAtom = atom<ReadonlyMap<string, ConsoleState> | null>(null)

export function useConsoleState() {
  const { map: consoleState, setEntry } = useMapAtom(consoleAtom)
  const updateConsoleState = useCallback((state: ConsoleState) => setEntry(state.buildId, state), [setEntry])
  return { consoleState, updateConsoleState }
}

/** What screens far apart know of the builds on devkits. */
import { atom, useAtom } from 'jotai'
import { useCallback } from 'react'

import { useMapAtom } from '../../hooks/hooks.ts'

/** Which devkits are polled: a screen sets its platform's flag while it is shown. */
interface DevkitInterval {
  enablePS4?: boolean
  enablePS5?: boolean
  enableXBOX?: boolean
}

const devkitIntervalAtom = atom<DevkitInterval | null>(null)

export function useDevkitInterval() {
  const [state, setState] = useAtom(devkitIntervalAtom)
  const updateState = useCallback(
    (change: DevkitInterval) => setState((current) => ({ ...current, ...change })),
    [setState],
  )
  return { state, setState, updateState }
}

/** Whether a build runs on a devkit. */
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

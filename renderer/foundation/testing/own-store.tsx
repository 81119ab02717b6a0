import { createStore, Provider } from 'jotai'
import type { ReactNode } from 'react'

/** Wraps what a test draws, so that its atoms start over: `renderHook(useMenuState, null, inOwnStore())`. */
export function inOwnStore() {
  const store = createStore()
  return (node: ReactNode) => <Provider store={store}>{node}</Provider>
}

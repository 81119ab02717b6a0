import { createStore, Provider } from 'jotai'
import type { ReactNode } from 'react'

/** Gives a test its own atoms with their initial values: `renderHook(useMenuState, null, inOwnStore())`. */
export function inOwnStore() {
  const store = createStore()
  return (node: ReactNode) => <Provider store={store}>{node}</Provider>
}

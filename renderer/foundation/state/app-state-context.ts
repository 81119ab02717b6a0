import { createContext, use, useSyncExternalStore } from 'react'

import { createCrashableProviderProxy } from '../../../shared/core/clean-up.ts'
import type { AppState, AppStateContainer } from './app-state.ts'

/** Provides the page's only state container. */
export const AppStateContext = createContext(
  createCrashableProviderProxy<AppStateContainer>('AppStateContainer'),
)

export const useAppStateContainer = (): AppStateContainer => use(AppStateContext)

/** The whole state; the component renders again on every change. */
export function useAppState(): AppState {
  const { subscribe, getState } = useAppStateContainer()
  return useSyncExternalStore(subscribe, getState)
}

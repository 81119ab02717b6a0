import { createContext, createElement, use, useState, useSyncExternalStore } from 'react'
import type { ReactNode } from 'react'

import { createCrashableProviderProxy } from '../../../shared/core/clean-up.ts'
import { ChangeEventEmitter } from '../hooks/hooks.ts'

/** Where the highlighted element lies on the page, in pixels. */
export interface TourElementPosition {
  top: number
  left: number
  height: number
  width: number
}

interface OnboardingState {
  /** The step shown, counted from 1; 0 while no tour runs. */
  currentTourNumber: number
  highlightTourElementPosition: TourElementPosition | null
}

export type OnboardingInfo = ReturnType<typeof make>

/** How far the member has been shown around in one namespace. */
function make() {
  const events = new ChangeEventEmitter()
  let state: OnboardingState = { currentTourNumber: 0, highlightTourElementPosition: null }
  function change(part: Partial<OnboardingState>): void {
    state = { ...state, ...part }
    events.emit('change', null)
  }
  return {
    subscribe: (onChange: () => void) => events.subscribe('change', onChange),
    getState: () => state,
    getCurrentTourNumber: () => state.currentTourNumber,
    setTourNumber: (currentTourNumber: number) => change({ currentTourNumber }),
    getHighlightTourElementPosition: () => state.highlightTourElementPosition,
    setHighlightTourElementPosition: (highlightTourElementPosition: TourElementPosition | null) =>
      change({ highlightTourElementPosition }),
  }
}

const Context = createContext(createCrashableProviderProxy<OnboardingInfo>('OnboardingInfo'))

/** The store of the namespace. The calling component renders again on every change. */
function useAsBorrow(): OnboardingInfo {
  const store = use(Context)
  useSyncExternalStore(store.subscribe, store.getState)
  return store
}

export const OnboardingInfo = { make, Context, useAsBorrow }

export function OnboardingInfoProvider({ children }: { children: ReactNode }) {
  const [info] = useState(make)
  return createElement(Context, { value: info }, children)
}

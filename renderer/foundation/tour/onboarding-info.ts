import { createContext, createElement, use, useState, useSyncExternalStore } from 'react'
import type { ReactNode } from 'react'

import type { Game } from '../../../shared/api/games/records.ts'
import { createCrashableProviderProxy } from '../../../shared/core/clean-up.ts'
import { ChangeEventEmitter } from '../hooks/hooks.ts'
import { useMember } from '../state/state.ts'

interface OnboardingState {
  /** Waits for the page of the games, which opens it. */
  createdGame: Game | null
  /** The step shown, counted from 1; 0 while no tour runs. */
  currentTourNumber: number
  /** What is there of what the step tells of. */
  highlightedTourElements: readonly HTMLElement[]
}

export type OnboardingInfo = ReturnType<typeof make>

/** What onboarding hands on to other screens, and how far it has shown the member around, in one namespace. */
function make() {
  const events = new ChangeEventEmitter()
  let state: OnboardingState = {
    createdGame: null,
    currentTourNumber: 0,
    highlightedTourElements: [],
  }
  function change(part: Partial<OnboardingState>): void {
    state = { ...state, ...part }
    events.emit('change', null)
  }
  return {
    subscribe: (onChange: () => void) => events.subscribe('change', onChange),
    getState: () => state,
    pushAutoSelectGameTrigger: (createdGame: Game) => change({ createdGame }),
    /** Hands each game over once. */
    getCreatedGame(): Game | null {
      const { createdGame } = state
      if (createdGame) change({ createdGame: null })
      return createdGame
    },
    getCurrentTourNumber: () => state.currentTourNumber,
    setTourNumber: (currentTourNumber: number) => change({ currentTourNumber }),
    /** The first one stays, also while another page or panel shows something alike. */
    getHighlightedTourElement: () => state.highlightedTourElements[0] ?? null,
    /** Returns its end. */
    highlightTourElement(element: HTMLElement): () => void {
      change({ highlightedTourElements: [...state.highlightedTourElements, element] })
      return () =>
        change({
          highlightedTourElements: state.highlightedTourElements.filter((other) => other !== element),
        })
    },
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

/** A tour ends when the member moves to another studio. */
export function OnboardingInfoProvider({ children }: { children: ReactNode }) {
  const { namespace } = useMember()
  const [current, setCurrent] = useState(() => ({ namespace, info: make() }))
  if (current.namespace !== namespace) setCurrent({ namespace, info: make() })
  return createElement(Context, { value: current.info }, children)
}

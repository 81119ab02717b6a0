import { createContext, createElement, use, useEffect, useState, useSyncExternalStore } from 'react'
import type { ReactNode } from 'react'

import type { Game } from '../../../shared/api/games/records.ts'
import type { OnboardingState } from '../../../shared/api/tenant-manager/records.ts'
import { createCrashableProviderProxy } from '../../../shared/core/clean-up.ts'
import type { OfNamespace } from '../backend/backend.ts'
import { useAPIAsyncParamContextNonAborting } from '../bridge/api-async-param.tsx'
import { ChangeEventEmitter } from '../hooks/hooks.ts'
import { useMember } from '../state/state.ts'
import { makeTenantProgress } from './tenant-progress.ts'

interface InfoState {
  /** True when another screen has asked for the help menu to open. */
  helpMenuIsShown: boolean
  /** A new game that the games page should open. */
  createdGame: Game | null
  /** The current step, counted from 1; 0 while no tour is running. */
  currentTourNumber: number
  /** The elements on the screen that the current step explains. */
  highlightedTourElements: readonly HTMLElement[]
}

export type OnboardingInfo = ReturnType<typeof make>

/** What onboarding passes to other screens, and the current step of the tour. One store for each namespace. */
function make(studio: OfNamespace) {
  const events = new ChangeEventEmitter()
  let state: InfoState = {
    helpMenuIsShown: false,
    createdGame: null,
    currentTourNumber: 0,
    highlightedTourElements: [],
  }
  function change(part: Partial<InfoState>): void {
    state = { ...state, ...part }
    events.emit('change', null)
  }
  return {
    id: Symbol('OnboardingInfo'),
    events,
    subscribe: (onChange: () => void) => events.subscribe('change', onChange),
    getState: () => state,
    ...makeTenantProgress(studio, () => change({})),
    pushHelpMenuTrigger: () => change({ helpMenuIsShown: true }),
    popHelpMenuTrigger(): boolean {
      const { helpMenuIsShown } = state
      if (helpMenuIsShown) change({ helpMenuIsShown: false })
      return helpMenuIsShown
    },
    pushAutoSelectGameTrigger: (createdGame: Game) => change({ createdGame }),
    /** Returns each game only once. */
    getCreatedGame(): Game | null {
      const { createdGame } = state
      if (createdGame) change({ createdGame: null })
      return createdGame
    },
    getCurrentTourNumber: () => state.currentTourNumber,
    setTourNumber: (currentTourNumber: number) => change({ currentTourNumber }),
    /** The first one, even when another page or panel adds a similar element later. */
    getHighlightedTourElement: () => state.highlightedTourElements[0] ?? null,
    /** Returns a function that removes the highlight. */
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

declare global {
  interface Window {
    NIMBREL_DEBUG_ONBOARDING_INFO?: { id: symbol }
  }
}

/**
 * Lets developers set the studio to any onboarding stage from the browser's console. Returns a function that removes
 * the handle.
 */
function publishDebugHandle({ id, updateOnboardingState }: OnboardingInfo): () => void {
  const setTo = (state: OnboardingState) => () => updateOnboardingState(state)
  const handle = {
    id,
    setStageToStart: setTo('ONBOARDING_START'),
    setStageToFinish: setTo('ONBOARDING_FINISH'),
    setStageToInvitePage: setTo('BUILD_UPLOADING'),
    setStageToCongratulationPage: setTo('BUILD_SHARED'),
    setStageToFinishWithoutHeader: setTo('HEADER_DISMISSED'),
  }
  window.NIMBREL_DEBUG_ONBOARDING_INFO = handle
  return () => {
    if (window.NIMBREL_DEBUG_ONBOARDING_INFO === handle) delete window.NIMBREL_DEBUG_ONBOARDING_INFO
  }
}

/** Moving to another studio ends the tour, because each namespace has its own store. */
export function OnboardingInfoProvider({ children }: { children: ReactNode }) {
  const { namespace } = useMember()
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const makeCurrent = () => ({ namespace, info: make({ apiAsyncParam, namespace }) })
  const [current, setCurrent] = useState(makeCurrent)
  if (current.namespace !== namespace) setCurrent(makeCurrent())
  const { info } = current
  useEffect(() => publishDebugHandle(info), [info])
  return createElement(Context, { value: info }, children)
}

/** Page-wide values that belong to the member who is signed in. */
import { atom, useAtom, useStore } from 'jotai'
import type { PrimitiveAtom } from 'jotai'
import { useCallback, useEffect } from 'react'

import type { GlobalGameConfig } from '../../../../shared/api/config/records.ts'
import { useAppStateContainer } from '../app-state-context.ts'

/** What the member is looking at, for the assistant's answers. */
export interface AIAssistantContext {
  /** Such as "Version" or "Crash". */
  type: string
  name: string
  id: string
}

interface FilterTourStep {
  removedChannel: boolean
  removedTrack: boolean
  removeTrackContainer: boolean
}

const noFilter: FilterTourStep = { removedChannel: false, removedTrack: false, removeTrackContainer: false }

const assistantContextAtom = atom<AIAssistantContext | null>(null)
const filterTourStepAtom = atom(noFilter)
const gameConfigAtom = atom<GlobalGameConfig | null>(null)
const installationsAtom = atom<unknown>(null)
const latestSelectedChannelAtom = atom('')
const releaseBannersAtom = atom<readonly unknown[] | null>(null)

const forgetMemberAtom = atom(null, (_get, set) => {
  set(assistantContextAtom, null)
  set(filterTourStepAtom, noFilter)
  set(gameConfigAtom, null)
  set(installationsAtom, null)
  set(latestSelectedChannelAtom, '')
  set(releaseBannersAtom, null)
})

/** Signing out does not reload the page, so the next member must not find what the one before left here. */
export function useForgetMemberOnSignOut(): void {
  const container = useAppStateContainer()
  const store = useStore()
  useEffect(
    () =>
      container.subscribe(() => {
        if (!container.state.app.session) store.set(forgetMemberAtom)
      }),
    [container, store],
  )
}

export function useAIAssistantContext() {
  const [context, setContext] = useAtom(assistantContextAtom)
  return { context, setContext }
}

/** Steps that the tour leaves out, because the member has nothing there to show. */
export function useFilterTourStep() {
  const [filterTourStep, updateFilterTourStep] = useAtom(filterTourStepAtom)
  const resetDefault = useCallback(() => updateFilterTourStep(noFilter), [updateFilterTourStep])
  return { filterTourStep, updateFilterTourStep, resetDefault }
}

export const useGameConfigState = () => useAtom(gameConfigAtom)

/** Kept while the member moves between the pages of channels. */
export const useInstallationPersist = <Installations>() =>
  useAtom(installationsAtom as PrimitiveAtom<Installations | null>)

/** The path of the channel page that the member opened last, or an empty text. */
export function useLatestSelectedChannel() {
  const [latestSelectedChannel, setLatestSelectedChannel] = useAtom(latestSelectedChannelAtom)
  return { latestSelectedChannel, setLatestSelectedChannel }
}

export function useReleaseBannerState<Banner>() {
  const [activeReleaseBanners, setActiveReleaseBanners] = useAtom(
    releaseBannersAtom as PrimitiveAtom<Banner[] | null>,
  )
  return { activeReleaseBanners, setActiveReleaseBanners }
}

/** State of the cards that is kept while they are not shown. */
import { atom, useAtom } from 'jotai'
import { atomWithLazy } from 'jotai/utils'
import { useCallback } from 'react'

import { boolean } from '../../../shared/core/codec.ts'
import { useMapAtom, keptHere } from '../../foundation/hooks/hooks.ts'
import type { SmartBuildSavedState } from '../face/saved-time.ts'

/** By control id. */
const smartBuildAtom = atom<ReadonlyMap<string, SmartBuildSavedState> | null>(null)

export function useSmartBuildSavedState() {
  const { map: state, setEntry, removeEntry: removeState } = useMapAtom(smartBuildAtom)
  const updateState = useCallback(
    (entry: { id: string; state: SmartBuildSavedState }) => setEntry(entry.id, entry.state),
    [setEntry],
  )
  return { state, updateState, removeState }
}

const keptTagCollapse = keptHere('build-tag-collapse-key', boolean, true)
const buildTagCollapseAtom = atomWithLazy(keptTagCollapse.get)

/** True if the cards show the names of tags, false if only their colours. */
export function useBuildTagCollapse() {
  const [isBuildTagCollapse, setIsBuildTagCollapse] = useAtom(buildTagCollapseAtom)
  const onSetBuildTagCollapse = useCallback(
    (isCollapsed: boolean) => {
      keptTagCollapse.set(isCollapsed)
      setIsBuildTagCollapse(isCollapsed)
    },
    [setIsBuildTagCollapse],
  )
  return { isBuildTagCollapse, onSetBuildTagCollapse }
}

import { atom, useAtom } from 'jotai'
import { atomWithLazy } from 'jotai/utils'
import { useCallback } from 'react'

import { boolean, decodeJson } from '../../../../shared/core/codec.ts'
import { Enum } from '../../../../shared/core/enum.ts'
import type { NameOf } from '../../../../shared/core/enum.ts'
import { useRecordAtom } from '../../hooks/hooks.ts'

/** The groups of the top menu. */
export const ParentMenuKeys = Enum('hub', 'health', 'accounts', 'settings')

const menuAtom = atom<{ activeParentMenuKey: NameOf<typeof ParentMenuKeys> }>({ activeParentMenuKey: 'hub' })

export function useMenuState() {
  const [menuState, setMenuState, updateMenuState] = useRecordAtom(menuAtom)
  return { menuState, setMenuState, updateMenuState }
}

const BUILD_TAG_COLLAPSE_KEY = 'build-tag-collapse-key'

const buildTagCollapseAtom = atomWithLazy(
  () => decodeJson(boolean, localStorage.getItem(BUILD_TAG_COLLAPSE_KEY) ?? '') ?? true,
)

/** Whether the cards show their tags with names; false leaves only their colours. */
export function useBuildTagCollapse() {
  const [isBuildTagCollapse, setIsBuildTagCollapse] = useAtom(buildTagCollapseAtom)
  const onSetBuildTagCollapse = useCallback(
    (isCollapsed: boolean) => {
      localStorage.setItem(BUILD_TAG_COLLAPSE_KEY, JSON.stringify(isCollapsed))
      setIsBuildTagCollapse(isCollapsed)
    },
    [setIsBuildTagCollapse],
  )
  return { isBuildTagCollapse, onSetBuildTagCollapse }
}

import { atom } from 'jotai'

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

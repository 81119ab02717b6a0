/** Which groups of the sidebar are open. Stored on this machine for all members and games. */
import { useAtom } from 'jotai'
import { atomWithLazy } from 'jotai/utils'
import { useCallback, useEffect } from 'react'
import { useLocation } from 'react-router'

import { list, text } from '../../../shared/core/codec.ts'
import { isKeyOfEnum } from '../../../shared/core/enum.ts'
import { keptHere } from '../../foundation/hooks/hooks.ts'
import { SidebarGroup } from './sidebar-groups.ts'

const kept = keptHere<readonly string[]>('sidebar-expanded', list(text), [])
const expandedAtom = atomWithLazy(kept.get)

export function useSidebarController() {
  const [sidebarExpanded, setExpanded] = useAtom(expandedAtom)
  const change = useCallback(
    (make: (names: readonly string[]) => readonly string[]) =>
      setExpanded((names) => {
        const changed = make(names)
        kept.set(changed)
        return changed
      }),
    [setExpanded],
  )
  const updatePersistExpanded = useCallback(
    (name: SidebarGroup) =>
      change((names) => (names.includes(name) ? names.filter((other) => other !== name) : [...names, name])),
    [change],
  )

  // A link to a channel can open its group: `navigate(path, { state: { openSidebar: 'archived' } })`.
  const { state } = useLocation() as { state: { openSidebar?: unknown } | null }
  useEffect(() => {
    const name = state?.openSidebar
    if (isKeyOfEnum(name, SidebarGroup)) change((names) => (names.includes(name) ? names : [...names, name]))
  }, [state, change])

  return { sidebarExpanded, updatePersistExpanded, isLedHere: Boolean(state?.openSidebar) }
}

/** Which groups of the sidebar stand open. Each machine remembers it, for all members and games. */
import { useEffect, useSyncExternalStore } from 'react'
import { useLocation } from 'react-router'

import { decodeJson, list, text } from '../../../shared/core/codec.ts'
import { isKeyOfEnum } from '../../../shared/core/enum.ts'
import { SidebarGroup } from './sidebar-groups.ts'

const KEY = 'sidebar-expanded'

const watchers = new Set<() => void>()
function watch(onChange: () => void) {
  watchers.add(onChange)
  return () => void watchers.delete(onChange)
}

const readStored = () => localStorage.getItem(KEY) ?? ''

/** Whatever else stands there counts as nothing. */
const decodeNames = (stored: string): string[] => decodeJson(list(text), stored) ?? []

function updatePersistExpanded(name: SidebarGroup): void {
  const names = decodeNames(readStored())
  const toggled = names.includes(name) ? names.filter((other) => other !== name) : [...names, name]
  localStorage.setItem(KEY, JSON.stringify(toggled))
  for (const tell of watchers) tell()
}

export function useSidebarController() {
  const sidebarExpanded = decodeNames(useSyncExternalStore(watch, readStored))

  // Whoever leads to a channel can open its group: `navigate(path, { state: { openSidebar: 'archived' } })`.
  const { state } = useLocation() as { state: { openSidebar?: unknown } | null }
  useEffect(() => {
    const name = state?.openSidebar
    const isClosed = isKeyOfEnum(name, SidebarGroup) && !decodeNames(readStored()).includes(name)
    if (isClosed) updatePersistExpanded(name)
  }, [state])

  return { sidebarExpanded, updatePersistExpanded, isLedHere: Boolean(state?.openSidebar) }
}

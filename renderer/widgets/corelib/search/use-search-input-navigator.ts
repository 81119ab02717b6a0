import { useState } from 'react'
import type { RefObject } from 'react'

interface SearchMatch {
  /** The row of the list that contains the match. */
  rowIndex?: number
}

interface NavigatorOptions {
  listRef: RefObject<{ scrollToRow(row: number): void } | null>
  matches: readonly SearchMatch[]
}

/** Moves through the matches in a list, and starts over at the end. */
export function useSearchInputNavigator({ listRef, matches }: NavigatorOptions) {
  const [currentMatchIndex, setCurrentMatchIndex] = useState(0)

  function scrollToMatch(position: number) {
    const row = matches[position]?.rowIndex
    if (row !== undefined) listRef.current?.scrollToRow(row)
  }

  function move(by: number) {
    if (matches.length === 0) return
    const next = (currentMatchIndex + by + matches.length) % matches.length
    setCurrentMatchIndex(next)
    scrollToMatch(next)
  }

  return {
    currentMatchIndex,
    setCurrentMatchIndex,
    handleNext: () => move(1),
    handlePrev: () => move(-1),
    scrollToMatch,
  }
}

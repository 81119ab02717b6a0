import { useEffect, useEffectEvent, useRef, useState } from 'react'

import { useDidUpdate } from '../../../foundation/hooks/hooks.ts'
import { useSearchInputNavigator } from '../../../widgets/screen/screen.ts'
import type { WindowedListHandle } from '../../../widgets/screen/screen.ts'
import { findMatches } from './find-matches.ts'
import type { Match } from './find-matches.ts'

const noMatches: readonly Match[] = []

/** Searches the rows of a windowed list and scrolls to the current match. */
export function useSearch<Row>(rows: readonly Row[], columns: readonly ((row: Row) => string)[]) {
  const list = useRef<WindowedListHandle>(null)
  const [text, setText] = useState('')
  // The last matches stay until the new ones are complete, unless the rows have changed.
  const [found, setFound] = useState({ rows, text, matches: noMatches })
  const matches = found.rows === rows ? found.matches : noMatches
  const navigator = useSearchInputNavigator({ listRef: list, matches })
  const { currentMatchIndex: index, setCurrentMatchIndex, scrollToMatch } = navigator

  const isFound = useEffectEvent(() => found.rows === rows && found.text === text)
  useEffect(() => {
    // After a network loss the page is shown again. Keep the current match in that case.
    if (isFound()) return undefined
    let isWanted = true
    void findMatches(rows, text, columns, () => isWanted).then((all) => {
      if (!isWanted) return
      setFound({ rows, text, matches: all })
      setCurrentMatchIndex(0)
    })
    return () => {
      isWanted = false
    }
  }, [rows, text, columns, setCurrentMatchIndex])
  useDidUpdate(() => scrollToMatch(0), [found])

  const current = matches[index]
  return {
    list,
    /** The text to highlight. */
    text: found.text,
    current,
    /** Returns the position of the current match if it is in this row and column. */
    currentIn: (row: number, column = 0) =>
      current?.rowIndex === row && current.column === column ? current.at : undefined,
    /** Props for the `SearchInputNavigator`. */
    box: {
      value: text,
      onChange: ({ target }: { target: { value: string } }) => setText(target.value),
      hasMatches: matches.length > 0,
      totalMatch: matches.length,
      currentMatchIndex: index + 1,
      onClickUp: navigator.handlePrev,
      onClickDown: navigator.handleNext,
    },
  }
}

import { MOST_CHARACTERS } from '../../../foundation/helpers/helpers.ts'
import { HighlightMatchColor, highlightText } from '../../../widgets/screen/screen.ts'

/** How many characters to show before the current match. */
const BEFORE_MATCH = 100

interface MarkedTextProps {
  text: string
  search: string
  /** The position of the current match, if it is in this text. */
  currentAt?: number | undefined
}

/** Highlights matches. A long text is cut to the part around the current match, or to its beginning. */
export function MarkedText({ text, search, currentAt }: MarkedTextProps) {
  const start = text.length > MOST_CHARACTERS ? Math.max(0, (currentAt ?? 0) - BEFORE_MATCH) : 0
  const end = start + MOST_CHARACTERS
  const mark = (from: number, to: number, color: HighlightMatchColor = HighlightMatchColor.default) =>
    highlightText(text.slice(from, to), search, () => color)
  const currentEnd = (currentAt ?? 0) + search.length
  return (
    <>
      {start > 0 && '…'}
      {currentAt === undefined ? (
        mark(start, end)
      ) : (
        <>
          {mark(start, currentAt)}
          {mark(currentAt, currentEnd, HighlightMatchColor.active)}
          {mark(currentEnd, end)}
        </>
      )}
      {end < text.length && '…'}
    </>
  )
}

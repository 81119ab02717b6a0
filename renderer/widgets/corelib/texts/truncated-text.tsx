import './truncated-text.css'
import clsx from 'clsx'
import { useId, useLayoutEffect, useRef, useState } from 'react'

import { isOverflowing, PopupTooltip } from '../../../foundation/overlay/overlay.ts'
import { t } from '../../../texts/texts.ts'
import { Button } from '../button.tsx'

const MOST_LINES = 5
/** More characters than fit into the lines. Browsers take seconds to break an extremely long word. */
const MOST_LETTERS = 2000

interface TruncatedTextProps {
  text: string
  /** From 1 to 5. With any other value, the whole text is shown. */
  maxLines?: number
  /** Shows the whole text in a tooltip instead of expanding it on a click. */
  withTooltip?: boolean
}

export function TruncatedText({ text, maxLines = 3, withTooltip = false }: TruncatedTextProps) {
  const tooltipId = useId()
  const block = useRef<HTMLDivElement>(null)
  const [isCut, setIsCut] = useState(false)
  const [isExpanded, setIsExpanded] = useState(false)
  const isClamped = !isExpanded && maxLines >= 1 && maxLines <= MOST_LINES

  // An expanded text cannot be measured, because nothing of it is cut off.
  useLayoutEffect(() => {
    if (!isClamped) return
    const measure = () => setIsCut(isOverflowing(block.current))
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(block.current!)
    return () => observer.disconnect()
  }, [isClamped, text])

  return (
    <div>
      <div
        ref={block}
        className={clsx('truncatedText', isClamped && 'clamped')}
        style={isClamped ? { WebkitLineClamp: maxLines } : undefined}
        data-for={tooltipId}
      >
        {isClamped ? text.slice(0, MOST_LETTERS) : text}
      </div>
      {isCut && !withTooltip && (
        <Button buttonVariant="link" onClick={() => setIsExpanded(!isExpanded)}>
          {isExpanded ? t('common.showLess') : t('common.showMore')}
        </Button>
      )}
      {withTooltip && (
        <PopupTooltip id={tooltipId} isShownFor={isOverflowing}>
          {text}
        </PopupTooltip>
      )}
    </div>
  )
}

import './truncated-text.css'
import clsx from 'clsx'
import { useId, useLayoutEffect, useRef, useState } from 'react'

import { isOverflowing, PopupTooltip } from '../../../foundation/overlay/overlay.ts'
import { t } from '../../../texts/texts.ts'
import { Button } from '../button.tsx'

const MOST_LINES = 5
/** More than fits into the lines. An endless word takes the browser seconds to break. */
const MOST_LETTERS = 2000

interface TruncatedTextProps {
  text: string
  /** From 1 to 5; any other value leaves the text whole. */
  maxLines?: number
  /** Shows the rest in a tooltip, not at a click. */
  withTooltip?: boolean
}

export function TruncatedText({ text, maxLines = 3, withTooltip = false }: TruncatedTextProps) {
  const tooltipId = useId()
  const block = useRef<HTMLDivElement>(null)
  const [isCut, setIsCut] = useState(false)
  const [isExpanded, setIsExpanded] = useState(false)
  const isClamped = !isExpanded && maxLines >= 1 && maxLines <= MOST_LINES

  // Once open, it cannot tell any more whether it would fit.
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

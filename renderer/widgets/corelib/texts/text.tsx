import './text.css'
import clsx from 'clsx'
import { useEffect } from 'react'
import type { ReactNode } from 'react'

import { PopupTooltip, rescanTooltips } from '../../../foundation/overlay/overlay.ts'
import { watchCutTexts } from '../../cut-texts/watch-cut-texts.ts'
import { breakAtWords } from './line-breaks.ts'
import { ShowMoreText } from './show-more-text.tsx'
import { textOf } from './text-of.ts'
import { TypographyStyles } from './typography.ts'

const TRUNCATED_TEXT_TOOLTIP_ID = 'truncatedTextTooltipId'

export interface TextProps {
  children?: ReactNode
  className?: string
  /** For the tooltip. */
  maxCharacterPerLine?: number
  /** Shows the whole text on a click instead of in a tooltip. */
  withShowMore?: boolean
  /** Shown even when the text fits. */
  tooltipText?: string
  typographyStyle?: keyof typeof TypographyStyles
  /** Keeps the text on one line that ends in an ellipsis. */
  isTruncated?: boolean
  onCopiedText?(): void
}

/** The text is measured only when the pointer enters it, so that thousands of them in a table cause no layout. */
export function Text(props: TextProps) {
  const { children, withShowMore = false, tooltipText, typographyStyle, isTruncated = true } = props
  const classes = clsx(typographyStyle && TypographyStyles[typographyStyle], props.className)

  // Closes the tooltip when the row with this text is removed.
  useEffect(() => rescanTooltips, [])

  if (withShowMore) {
    return (
      <ShowMoreText className={classes} onCopied={props.onCopiedText}>
        {children}
      </ShowMoreText>
    )
  }
  return (
    <div
      className={clsx('textComponent', isTruncated && 'isTruncated', classes)}
      data-for={TRUNCATED_TEXT_TOOLTIP_ID}
      data-tip={tooltipText ?? wholeText(children, props.maxCharacterPerLine)}
      data-tip-always={tooltipText ? '' : undefined}
    >
      {children}
    </div>
  )
}

function wholeText(children: ReactNode, length = 80): string {
  const text = textOf(children)
  return text.length > length ? breakAtWords(text, length) : text
}

/** The tooltip for all texts of the page that end in an ellipsis. Mount it once. */
export function TruncatedTextTooltip() {
  useEffect(() => watchCutTexts(TRUNCATED_TEXT_TOOLTIP_ID), [])
  return (
    <PopupTooltip
      id={TRUNCATED_TEXT_TOOLTIP_ID}
      getContent={(text) => text}
      isShownFor={(anchor) =>
        anchor.hasAttribute('data-tip-always') || anchor.scrollWidth > anchor.clientWidth
      }
    />
  )
}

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
  /** Of the tooltip. */
  maxCharacterPerLine?: number
  /** Opens the whole text at a click instead of showing it in a tooltip. */
  withShowMore?: boolean
  /** Shown also when the text fits. */
  tooltipText?: string
  typographyStyle?: keyof typeof TypographyStyles
  /** Keeps the text on one line, which ends in an ellipsis. */
  isTruncated?: boolean
  onCopiedText?(): void
}

/** The text is measured when the pointer enters it, so that a table of thousands costs no layout. */
export function Text(props: TextProps) {
  const { children, withShowMore = false, tooltipText, typographyStyle, isTruncated = true } = props
  const classes = clsx(typographyStyle && TypographyStyles[typographyStyle], props.className)

  // The tooltip must not outlive the row that it belongs to.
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

/** Shows the whole of every text of the page that ends in an ellipsis; the page mounts it once. */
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

import clsx from 'clsx'
import { useId } from 'react'
import type { ReactNode } from 'react'

import { ToastNotificationSuite } from '../../../foundation/overlay/overlay.ts'
import { t } from '../../../texts/texts.ts'
import { breakAtLength } from '../../corelib/texts/line-breaks.ts'
import { ShowMoreText } from '../../corelib/texts/show-more-text.tsx'
import { textOf } from '../../corelib/texts/text-of.ts'
import type { TextProps as CoreTextProps } from '../../corelib/texts/text.tsx'
import { TypographyStyles } from '../../corelib/texts/typography.ts'
import { OverflowTooltip } from './popup-tooltip.tsx'
import styles from './text.module.css'

const COPIED_MS = 3000

type TextProps = Omit<CoreTextProps, 'onCopiedText'>

export function Text(props: TextProps) {
  const { children, withShowMore = false, tooltipText, typographyStyle, isTruncated = true } = props
  const tooltipId = useId()
  const classes = clsx(typographyStyle && TypographyStyles[typographyStyle], props.className)
  if (withShowMore) return <CopyableText className={classes}>{children}</CopyableText>
  return (
    <>
      <div
        className={clsx(styles.textComponent, isTruncated && styles.isTruncated, classes)}
        data-for={tooltipId}
      >
        {children}
      </div>
      <OverflowTooltip id={tooltipId} ellipses={!tooltipText}>
        {tooltipText ?? wholeText(children, props.maxCharacterPerLine)}
      </OverflowTooltip>
    </>
  )
}

function wholeText(children: ReactNode, length = 80): string {
  const text = textOf(children)
  return text.length > length ? breakAtLength(text, length) : text
}

function CopyableText({ className, children }: { className: string; children: ReactNode }) {
  const toasts = ToastNotificationSuite.use()
  const tellCopied = () =>
    toasts?.add({
      content: t('common.copied'),
      type: ToastNotificationSuite.Type.normal,
      enableCloseIcon: true,
      timeOut: COPIED_MS,
    })
  return (
    <ShowMoreText className={className} onCopied={tellCopied}>
      {children}
    </ShowMoreText>
  )
}

/** Shows the whole text from an anchor's `data-tip` while the anchor is cut off. Markup in it is not rendered. */
export const TruncatedTextTooltip = ({ tooltipId }: { tooltipId: string }) => (
  <OverflowTooltip id={tooltipId} ellipses getContent={(text) => text} />
)

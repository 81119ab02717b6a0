/*
 * Renders content on one line and offers "Show more" only while `useIsCut` finds that the line
 * does not fit. The button opens a popup with the full children, where they can be copied or
 * closed again. Measuring and opening are separate states, so a line that starts to fit loses its
 * button but does not close an open popup.
 */
import './text.css'
import clsx from 'clsx'
import { useRef, useState } from 'react'
import type { ReactNode } from 'react'

import { cutLongText } from '../../../foundation/helpers/helpers.ts'
import { CopyIcon } from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'
import { useCopy } from '../../screen/copy-button.tsx'
import { Button } from '../button.tsx'
import { Popup } from '../dialogs/popup.tsx'
import { textOf } from './text-of.ts'
import { useIsCut } from './use-is-cut.ts'

interface ShowMoreTextProps {
  className?: string
  children: ReactNode
  onCopied?(): void
}

/** One line of text. When it does not fit, members can open the whole text in place, and copy it. */
export function ShowMoreText({ className, children, onCopied }: ShowMoreTextProps) {
  // Anchors the popup to the whole block; `line` is the inner element that is measured.
  const whole = useRef<HTMLDivElement>(null)
  const line = useRef<HTMLDivElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const isCut = useIsCut(line)

  // Takes the full children, not the string that `cutLongText` returns for the line. The children
  // "Build " and 42 are copied as "Build 42", while text inside an element is left out.
  const { copy } = useCopy(textOf(children), { onCopied })

  return (
    <div ref={whole} className="showMoreText">
      <div ref={line} className={clsx('textComponent isTruncated', className)}>
        {typeof children === 'string' ? cutLongText(children) : children}
      </div>
      {isCut && (
        <Button buttonVariant="link" onClick={() => setIsOpen(true)}>
          {t('common.showMore')}
        </Button>
      )}
      {isOpen && (
        <Popup name="Whole text" anchor={whole} className="showMorePanel" onClose={() => setIsOpen(false)}>
          <div className={clsx('showMoreWhole', className)}>{children}</div>
          <div className="showMoreButtons">
            <Button
              buttonVariant="secondary"
              buttonSize="small"
              icon={<CopyIcon size={16} isUseDefaultColor={false} />}
              onClick={copy}
            >
              {t('common.copy')}
            </Button>
            <Button buttonVariant="secondary" buttonSize="small" onClick={() => setIsOpen(false)}>
              {t('common.close')}
            </Button>
          </div>
        </Popup>
      )}
    </div>
  )
}

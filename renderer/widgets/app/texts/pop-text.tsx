import clsx from 'clsx'
import { useLayoutEffect, useRef, useState } from 'react'
import type { CSSProperties, ReactNode } from 'react'

import { useResizeAndScrollObserverOnElement } from '../../../foundation/hooks/hooks.ts'
import {
  Floating,
  generateRootLevelContainer,
  isClickInside,
  useWindowClick,
} from '../../../foundation/overlay/overlay.ts'
import styles from './pop-text.module.css'

export const PopTextStyles = { nimbrelDefault: styles.nimbrelDefault }

export const PopTextRootElement = generateRootLevelContainer({
  IDENTIFIER: 'NIMBREL-POPTEXT-ROOT-ELEMENT',
  className: styles.popTextRoot,
})

interface StyleProps {
  className?: string
  style?: CSSProperties
}

interface PopTextProps extends StyleProps {
  /** Shown in the preview. */
  content: ReactNode
  fullContent?: ReactNode
  allStyleProps?: StyleProps
  previewStyleProps?: StyleProps
  fullContentStyleProps?: StyleProps
}

/** Shows one line of its content. When it does not fit, it ends in "…", and a click opens the whole content. */
export function PopText(props: PopTextProps) {
  const { content, fullContent = content, className, style } = props
  const { allStyleProps, previewStyleProps, fullContentStyleProps } = props
  const [outer, setOuter] = useState<HTMLElement | null>(null)
  const [preview, setPreview] = useState<HTMLElement | null>(null)
  const popOut = useRef<HTMLDivElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const isCut = useIsCut(outer, preview)

  useWindowClick(isOpen && isCut, (event) => {
    if (!isClickInside(event, outer, popOut.current)) setIsOpen(false)
  })

  return (
    <div ref={setOuter} className={clsx(styles.container, className)} style={style}>
      <button
        type="button"
        tabIndex={isCut ? 0 : -1}
        aria-expanded={isCut ? isOpen : undefined}
        className={clsx(
          styles.preview,
          isCut && styles.overflowing,
          allStyleProps?.className,
          previewStyleProps?.className,
        )}
        style={{ ...allStyleProps?.style, ...previewStyleProps?.style }}
        onClick={() => setIsOpen(isCut && !isOpen)}
      >
        <span ref={setPreview} className={styles.previewContent}>
          {content}
        </span>
        {isCut && <span className={styles.ellipsis}>...</span>}
      </button>
      {PopTextRootElement.renderOnTopOf(
        isOpen && isCut && outer && (
          <Floating
            ref={popOut}
            anchor={outer}
            className={clsx(styles.fullContent, allStyleProps?.className, fullContentStyleProps?.className)}
            style={{ ...allStyleProps?.style, ...fullContentStyleProps?.style }}
          >
            {fullContent}
          </Floating>
        ),
      )}
    </div>
  )
}

export const OneLineText = ({ text }: { text: ReactNode }) => (
  <span className={styles.oneLineText}>{text}</span>
)

/** Measures again whenever the outer box or the content is resized, or something scrolls. */
function useIsCut(outer: HTMLElement | null, preview: HTMLElement | null): boolean {
  const [isCut, setIsCut] = useState(false)
  const outerMeasure = useResizeAndScrollObserverOnElement(outer)
  const previewMeasure = useResizeAndScrollObserverOnElement(preview)
  useLayoutEffect(() => {
    const measure = (box: HTMLElement, content: HTMLElement) =>
      setIsCut(box.clientWidth < content.scrollWidth || box.clientHeight < content.scrollHeight)
    if (outer && preview) measure(outer, preview)
  }, [outer, preview, outerMeasure, previewMeasure])
  return isCut
}

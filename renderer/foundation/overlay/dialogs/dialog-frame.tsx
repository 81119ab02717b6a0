import { createContext, use, useId, useRef } from 'react'
import type { CSSProperties, ReactNode } from 'react'
import { createPortal } from 'react-dom'

import { Attachment, useAttachedElement } from '../attachment.tsx'
import { useAppearTransition } from '../transition.ts'
import type { TransitionClasses } from '../transition.ts'
import { keepTabInside, useFocusInside } from './focus.ts'

const APPEAR_MS = 200

const TitleId = createContext<string | undefined>(undefined)

/** The id that a dialog's title carries, so that screen readers name the dialog by it. */
export const useDialogTitleId = (): string | undefined => use(TitleId)

interface DialogFrameProps {
  container: HTMLElement
  overlayClassName: string
  className: string
  style?: CSSProperties
  appearance: TransitionClasses
  children: ReactNode
}

/** The box of a modal dialog over the page. It is open while it is drawn, and only its owner closes it. */
export function DialogFrame(props: DialogFrameProps) {
  const { container, overlayClassName, className, style, appearance, children } = props
  const box = useRef<HTMLDivElement>(null)
  const titleId = useId()
  const { element, attach } = useAttachedElement(container)
  useAppearTransition(box, appearance, APPEAR_MS)
  useFocusInside(box)
  return createPortal(
    <Attachment attach={attach}>
      <div className={overlayClassName}>
        <div
          ref={box}
          role="dialog"
          aria-modal
          aria-labelledby={titleId}
          tabIndex={-1}
          className={className}
          style={style}
          onKeyDown={keepTabInside}
        >
          <TitleId value={titleId}>{children}</TitleId>
        </div>
      </div>
    </Attachment>,
    element,
  )
}

import clsx from 'clsx'
import { useEffect, useEffectEvent, useId, useRef, useState } from 'react'
import type { CSSProperties, ReactNode, RefObject } from 'react'
import { createPortal } from 'react-dom'

import { Floating } from '../floating/floating.tsx'
import { hideTooltips, registerTooltip } from './layer.ts'
import type { TooltipEvent } from './layer.ts'
import { TooltipPosition } from './placement.ts'
import type { TooltipOffset } from './placement.ts'
import styles from './popup-tooltip.module.css'

/** The options that the tooltips of both kits share. */
export interface PopupTooltipOptions {
  place?: TooltipPosition
  offset?: TooltipOffset
  /** "dark" is black with white text; any other type is light. */
  type?: string
  /** What opens the tooltip. A hover tooltip also opens when its anchor gets the keyboard focus. */
  event?: TooltipEvent
  delayShow?: number
  delayHide?: number
  /** Lets the pointer enter the bubble and click inside it. */
  clickable?: boolean
  /**
   * Whether scrolling closes the bubble. By default it does, except for bubbles that open on focus: those move along
   * with their field.
   */
  scrollHide?: boolean
  afterHide?(): void
  /** Makes the content from the anchor's `data-tip`. */
  getContent?(dataTip: string | null): ReactNode
}

export interface PopupTooltipProps extends PopupTooltipOptions {
  /** Anchors refer to this id in `data-for`. */
  id: string
  children?: ReactNode
  className?: string
  style?: CSSProperties
  isShownFor?(anchor: Element): boolean
}

/** A bubble beside the anchor that refers to its id. Rendered only while it is open. */
export function PopupTooltip(props: PopupTooltipProps) {
  const { id, children, getContent, event = 'hover', clickable = false } = props
  const [anchor, setAnchor] = useState<Element | null>(null)
  const bubble = useRef<HTMLDivElement>(null)

  const readSettings = useEffectEvent(() => ({
    event,
    delayShowMs: props.delayShow ?? 0,
    // Time to move the pointer from the anchor into the bubble
    delayHideMs: props.delayHide ?? (clickable ? 100 : 0),
    isShownFor: props.isShownFor ?? (() => true),
    afterHide: props.afterHide,
  }))

  useEffect(
    () =>
      registerTooltip({
        id,
        readSettings: () => readSettings(),
        draw: setAnchor,
        hasInBubble: (element) => bubble.current?.contains(element) ?? false,
      }),
    [id],
  )

  if (!anchor) return null
  const content = getContent ? getContent(anchor.getAttribute('data-tip')) : children
  if (content === null || content === undefined || content === '' || content === false) return null
  return createPortal(
    <Bubble {...props} event={event} anchor={anchor} reference={bubble}>
      {content}
    </Bubble>,
    document.body,
  )
}

interface BubbleProps extends PopupTooltipProps {
  anchor: Element
  reference: RefObject<HTMLDivElement | null>
}

function Bubble(props: BubbleProps) {
  const { anchor, reference, children, className, style, type, clickable, event } = props
  const { place = TooltipPosition.top, offset = {}, scrollHide = event !== 'focus' } = props
  const { top = 0, right = 0, bottom = 0, left = 0 } = offset
  const id = useId()

  useEffect(() => {
    if (!scrollHide) return
    const hide = ({ target }: Event) => {
      const isOwnScroll = target instanceof Node && reference.current?.contains(target)
      if (!isOwnScroll) hideTooltips()
    }
    document.addEventListener('scroll', hide, { capture: true, passive: true })
    return () => document.removeEventListener('scroll', hide, { capture: true })
  }, [reference, scrollHide])

  useEffect(() => describe(anchor, id), [anchor, id])

  return (
    <Floating
      ref={reference}
      anchor={anchor}
      id={id}
      role="tooltip"
      className={clsx(
        styles.bubble,
        styles[place],
        type === 'dark' && styles.dark,
        clickable && styles.clickable,
        className,
      )}
      style={{ ...(props.offset && { translate: `${right - left}px ${bottom - top}px` }), ...style }}
    >
      {children}
    </Floating>
  )
}

/** Makes screen readers read the bubble's text together with its control. */
function describe(anchor: Element, bubbleId: string): () => void {
  const control = anchor.querySelector('button, a, input, textarea, select, [tabindex]') ?? anchor
  const before = control.getAttribute('aria-describedby')
  control.setAttribute('aria-describedby', before ? `${before} ${bubbleId}` : bubbleId)
  return () => {
    if (before) control.setAttribute('aria-describedby', before)
    else control.removeAttribute('aria-describedby')
  }
}

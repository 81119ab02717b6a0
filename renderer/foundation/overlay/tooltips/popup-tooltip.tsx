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

/** What the tooltips of both kits have in common. */
export interface PopupTooltipOptions {
  place?: TooltipPosition
  offset?: TooltipOffset
  /** Black with white text; any other type is light. */
  type?: string
  /** What opens it. A hover tooltip also opens when the keyboard reaches its anchor. */
  event?: TooltipEvent
  delayShow?: number
  delayHide?: number
  /** Lets the pointer enter the bubble and use what is in it. */
  clickable?: boolean
  /** Whether the bubble goes when something scrolls. Unless it opened on focus, it does; else it follows its field. */
  scrollHide?: boolean
  afterHide?(): void
  /** Makes the content of the text that the anchor carries in "data-tip". */
  getContent?(dataTip: string | null): ReactNode
}

export interface PopupTooltipProps extends PopupTooltipOptions {
  /** The anchors are the elements that carry it in "data-for". */
  id: string
  children?: ReactNode
  className?: string
  style?: CSSProperties
  isShownFor?(anchor: Element): boolean
}

/** A bubble beside the anchor that names its id. It is in the page only while it is open. */
export function PopupTooltip(props: PopupTooltipProps) {
  const { id, children, getContent, event = 'hover', clickable = false } = props
  const [anchor, setAnchor] = useState<Element | null>(null)
  const bubble = useRef<HTMLDivElement>(null)

  const readSettings = useEffectEvent(() => ({
    event,
    delayShowMs: props.delayShow ?? 0,
    // Time to cross the gap between the anchor and its bubble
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

/** Lets a screen reader read the bubble with the control that it belongs to. */
function describe(anchor: Element, bubbleId: string): () => void {
  const control = anchor.querySelector('button, a, input, textarea, select, [tabindex]') ?? anchor
  const before = control.getAttribute('aria-describedby')
  control.setAttribute('aria-describedby', before ? `${before} ${bubbleId}` : bubbleId)
  return () => {
    if (before) control.setAttribute('aria-describedby', before)
    else control.removeAttribute('aria-describedby')
  }
}

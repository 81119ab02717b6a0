import clsx from 'clsx'
import { useEffect, useEffectEvent, useId, useLayoutEffect, useRef, useState } from 'react'
import type { ReactNode, RefObject } from 'react'
import { createPortal } from 'react-dom'

import { hideTooltips, registerTooltip } from './layer.ts'
import type { TooltipEvent } from './layer.ts'
import { placeTooltip, TooltipPosition } from './placement.ts'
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
  /** On unless it opens on focus: then the bubble follows its field. */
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
  const { anchor, reference, children, className, type, clickable, event } = props
  const { place = TooltipPosition.top, offset, scrollHide = event !== 'focus' } = props
  const id = useId()

  const moveToAnchor = useEffectEvent(() => {
    if (reference.current) moveBubble(reference.current, anchor, place, offset)
  })

  // After every rendering: the content may have another size.
  useLayoutEffect(() => moveToAnchor())

  useEffect(() => {
    const controller = new AbortController()
    const { signal } = controller
    const follow = () => moveToAnchor()
    window.addEventListener('resize', follow, { signal })
    document.addEventListener(
      'scroll',
      ({ target }) => {
        const isOwnScroll = target instanceof Node && reference.current?.contains(target)
        if (isOwnScroll) return
        if (scrollHide) hideTooltips()
        else follow()
      },
      { signal, capture: true, passive: true },
    )
    return () => controller.abort()
  }, [reference, scrollHide])

  useEffect(() => describe(anchor, id), [anchor, id])

  return (
    <div
      ref={reference}
      id={id}
      role="tooltip"
      className={clsx(
        styles.bubble,
        type === 'dark' && styles.dark,
        clickable && styles.clickable,
        className,
      )}
    >
      {children}
    </div>
  )
}

function moveBubble(bubble: HTMLElement, anchor: Element, place: TooltipPosition, offset?: TooltipOffset) {
  const { left, top } = placeTooltip({
    anchor: anchor.getBoundingClientRect(),
    bubble: bubble.getBoundingClientRect(),
    window: { width: window.innerWidth, height: window.innerHeight },
    place,
    offset,
  })
  bubble.style.translate = `${left}px ${top}px`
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

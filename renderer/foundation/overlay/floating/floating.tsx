import './floating.css'
import clsx from 'clsx'
import { useImperativeHandle, useLayoutEffect, useRef } from 'react'
import type { ComponentProps, RefObject } from 'react'

interface FloatingProps extends ComponentProps<'div'> {
  /** The box opens beside this element. Without one, the style sheet positions it. */
  anchor: Element | RefObject<Element | null> | null
}

/**
 * A box above the page that is open while it is mounted. Its style sheet decides on which side of the anchor it opens;
 * at the edge of the window it flips to the opposite side.
 */
export function Floating({ anchor, ref, className, ...attributes }: FloatingProps) {
  const box = useRef<HTMLDivElement>(null)
  useImperativeHandle(ref, () => box.current!)
  useLayoutEffect(() => show(box.current!, anchor && 'current' in anchor ? anchor.current : anchor), [anchor])
  return (
    <div
      {...attributes}
      ref={box}
      popover="manual"
      // Clickable even above the part of the page that drags the window.
      className={clsx('floating app-region-no-drag', className)}
    />
  )
}

/** Returns a function that hides the box. */
function show(box: HTMLElement, anchor: Element | null): () => void {
  // A shape within an SVG cannot be an anchor, so the parent of the SVG is used.
  const source = anchor instanceof HTMLElement ? anchor : (anchor?.closest('svg')?.parentElement ?? undefined)
  // The DOM of the tests has no popovers.
  if (!('showPopover' in box)) return () => {}
  box.showPopover({ source })
  return () => box.hidePopover()
}

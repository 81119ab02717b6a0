import './floating.css'
import clsx from 'clsx'
import { useImperativeHandle, useLayoutEffect, useRef } from 'react'
import type { ComponentProps, RefObject } from 'react'

interface FloatingProps extends ComponentProps<'div'> {
  /** What the box stands beside. Without it, its style sheet finds it a place. */
  anchor: Element | RefObject<Element | null> | null
}

/**
 * A box over the page, for as long as it is drawn. Its style sheet says on which side of the anchor it opens; where
 * the window ends it turns to the other one.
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
      // Over a part that drags the window it still takes clicks.
      className={clsx('floating app-region-no-drag', className)}
    />
  )
}

/** Returns its stop. */
function show(box: HTMLElement, anchor: Element | null): () => void {
  // A shape within a drawing has no box of its own to stand beside.
  const source = anchor instanceof HTMLElement ? anchor : (anchor?.closest('svg')?.parentElement ?? undefined)
  // Only a real browser has a layer over the page.
  if (!('showPopover' in box)) return () => {}
  box.showPopover({ source })
  return () => box.hidePopover()
}

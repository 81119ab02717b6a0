import { Enum, type NameOf } from '../../../../shared/core/enum.ts'

export const TooltipPosition = Enum('top', 'right', 'bottom', 'left')
export type TooltipPosition = NameOf<typeof TooltipPosition>

/** Moves a bubble by so many pixels towards each side named. */
export type TooltipOffset = Partial<Record<TooltipPosition, number>>

interface Size {
  width: number
  height: number
}

interface Box extends Size {
  left: number
  top: number
}

interface Placement {
  anchor: Box
  bubble: Size
  window: Size
  place: TooltipPosition
  offset?: TooltipOffset
}

const GAP = 6
const MARGIN = 8

const oppositeOf = { top: 'bottom', right: 'left', bottom: 'top', left: 'right' } as const

/** Where the bubble goes: on the side asked for if it fits there, and always whole inside the window. */
export function placeTooltip(placement: Placement): { left: number; top: number } {
  const { bubble, window, place, offset = {} } = placement
  const opposite = oppositeOf[place]
  const isTurned = roomAt(placement, place) < 0 && roomAt(placement, opposite) >= 0
  const corner = cornerAt(placement, isTurned ? opposite : place)
  const left = corner.left + (offset.right ?? 0) - (offset.left ?? 0)
  const top = corner.top + (offset.bottom ?? 0) - (offset.top ?? 0)
  return {
    left: keepBetween(MARGIN, left, window.width - bubble.width - MARGIN),
    top: keepBetween(MARGIN, top, window.height - bubble.height - MARGIN),
  }
}

/** What is left between the bubble and the window's edge on that side. */
function roomAt({ anchor, bubble, window }: Placement, place: TooltipPosition): number {
  switch (place) {
    case 'top':
      return anchor.top - GAP - bubble.height
    case 'bottom':
      return window.height - (anchor.top + anchor.height) - GAP - bubble.height
    case 'left':
      return anchor.left - GAP - bubble.width
    case 'right':
      return window.width - (anchor.left + anchor.width) - GAP - bubble.width
  }
}

function cornerAt({ anchor, bubble }: Placement, place: TooltipPosition): { left: number; top: number } {
  const centredLeft = anchor.left + (anchor.width - bubble.width) / 2
  const centredTop = anchor.top + (anchor.height - bubble.height) / 2
  switch (place) {
    case 'top':
      return { left: centredLeft, top: anchor.top - GAP - bubble.height }
    case 'bottom':
      return { left: centredLeft, top: anchor.top + anchor.height + GAP }
    case 'left':
      return { left: anchor.left - GAP - bubble.width, top: centredTop }
    case 'right':
      return { left: anchor.left + anchor.width + GAP, top: centredTop }
  }
}

const keepBetween = (low: number, value: number, high: number): number => Math.max(low, Math.min(value, high))

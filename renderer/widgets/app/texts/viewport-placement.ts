import { Enum, type NameOf } from '../../../../shared/core/enum.ts'

export const ViewportAwareTooltipForcePosition = Enum('top', 'bottom', 'left', 'right', 'topLeft')
export type ViewportAwareTooltipForcePosition = NameOf<typeof ViewportAwareTooltipForcePosition>

interface Size {
  width: number
  height: number
}

interface Box extends Size {
  left: number
  top: number
}

/** Distances from the page's edges in pixels. The box grows away from the edges that are set. */
export type EdgeDistances = Partial<Record<'left' | 'top' | 'right' | 'bottom', number>>

type Side = 'top' | 'bottom' | 'left' | 'right'

/** Moves a box at the top left back towards its anchor. */
const TOP_LEFT_SHIFT = 50

const centreOf = ({ left, top, width, height }: Box) => ({ x: left + width / 2, y: top + height / 2 })

export function placeOnForcedSide(
  side: ViewportAwareTooltipForcePosition,
  anchor: Box,
  box: Size,
  margin: number,
): EdgeDistances {
  const { x, y } = centreOf(anchor)
  const across = (box.width + anchor.width) / 2 + margin
  const along = (box.height + anchor.height) / 2 + margin
  const centre = {
    left: { x: x - across, y },
    right: { x: x + across, y },
    top: { x, y: y - along },
    bottom: { x, y: y + along },
    topLeft: { x: x - across + TOP_LEFT_SHIFT, y: y - along },
  }[side]
  return { left: centre.x - box.width / 2, top: centre.y - box.height / 2 }
}

/** Places the box on the side of the anchor that faces the middle of the page. The box grows towards the middle. */
export function placeTowardsMiddle(anchor: Box, page: Size, margin: number): EdgeDistances {
  const { x, y } = centreOf(anchor)
  const toMiddle = { x: page.width / 2 - x, y: page.height / 2 - y }
  const right = anchor.left + anchor.width
  const bottom = anchor.top + anchor.height

  const upOrDown = toMiddle.y > 0 ? { top: anchor.top } : { bottom: page.height - bottom }
  const leftOrRight = toMiddle.x < 0 ? { right: page.width - right } : { left: anchor.left }

  switch (sideFacing(toMiddle, anchor, margin)) {
    case 'right':
      return { left: right + margin, ...upOrDown }
    case 'left':
      return { right: page.width - anchor.left + margin, ...upOrDown }
    case 'bottom':
      return { top: bottom + margin, ...leftOrRight }
    case 'top':
      return { bottom: page.height - anchor.top + margin, ...leftOrRight }
  }
}

/**
 * Lines from the anchor's centre through its corners (margin included) divide the directions among the four sides. A
 * direction exactly on a corner belongs to the next side clockwise.
 */
function sideFacing(direction: { x: number; y: number }, anchor: Size, margin: number): Side {
  const { x, y } = direction
  const slope = (anchor.height + margin) / (anchor.width + margin)
  // Distances below the falling and the rising diagonal
  const belowFalling = y - slope * x
  const belowRising = y + slope * x
  if (belowFalling >= 0 && belowRising > 0) return 'bottom'
  if (belowFalling > 0 && belowRising <= 0) return 'left'
  if (belowFalling <= 0 && belowRising < 0) return 'top'
  return 'right'
}

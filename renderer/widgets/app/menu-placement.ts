/** What a panel counts for while it is not drawn. */
const UNMEASURED_WIDTH = 340

interface MenuRoom {
  /** Where the menu stands in the window. */
  left: number
  top: number
  panel?: { width: number; height: number }
  limitWidth: number
  limitHeight: number
}

/** A panel that would leave its area opens towards the left, or upwards. */
export function turnMenu({ left, top, panel, limitWidth, limitHeight }: MenuRoom) {
  return {
    isRightPosition: left + (panel?.width || UNMEASURED_WIDTH) > limitWidth,
    isTopPosition: top + (panel?.height ?? 0) > limitHeight,
  }
}

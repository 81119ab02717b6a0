export interface Sides {
  left: number
  top: number
  right: number
  bottom: number
}

interface Room {
  toggle: Sides
  menuHeight: number
  windowHeight: number
}

/** Whether a menu opens above its toggle, because there is too little room below it and more above. */
export function isMenuFlipped({ toggle, menuHeight, windowHeight }: Room): boolean {
  const toggleHeight = toggle.bottom - toggle.top
  const below = windowHeight - toggle.bottom - toggleHeight
  return below < menuHeight + toggleHeight && toggle.top > below
}

/** "auto" is as wide as the menu itself, "full" at least as wide as the dropdown. */
export type DropdownContentWidth = 'auto' | 'full' | number

interface LayeredMenu {
  /** In page coordinates. */
  dropdown: Sides
  menu: { width: number; height: number }
  isFlipped: boolean
  width: DropdownContentWidth
  windowWidth: number
}

interface LayeredPlace {
  top: number
  left?: number
  right?: number
  width?: number
}

const GAP_BELOW = 4
const GAP_ABOVE = 14
const INDENT = 3

export function placeLayeredMenu(question: LayeredMenu): LayeredPlace {
  const { dropdown, menu, isFlipped, width, windowWidth } = question
  const dropdownWidth = dropdown.right - dropdown.left
  const menuWidth = widthOf(width, menu.width, dropdownWidth)
  const isShortOfRoom = windowWidth - dropdown.left < menuWidth
  return {
    top: isFlipped ? dropdown.top - menu.height - GAP_ABOVE : dropdown.bottom + GAP_BELOW,
    ...(isShortOfRoom ? { right: windowWidth - dropdown.right } : { left: dropdown.left + INDENT }),
    ...(width !== 'auto' && { width: menuWidth }),
  }
}

function widthOf(width: DropdownContentWidth, menuWidth: number, dropdownWidth: number): number {
  if (width === 'full') return Math.max(menuWidth, dropdownWidth)
  return (width === 'auto' ? menuWidth : width) || dropdownWidth
}

import '../../menu.css'
import clsx from 'clsx'
import { useState } from 'react'
import type { CSSProperties, ReactNode } from 'react'

import { Floating } from '../../../foundation/overlay/overlay.ts'
import { CLICK_DATA_ATTRIBUTE } from '../../../foundation/vocabulary/click-data.ts'
import { ActionIcon } from '../../../icons/app/app-icons.ts'
import { useMenu } from '../../corelib/menus/use-menu.ts'
import { InMenu } from './dropdown-menu-item.tsx'
import styles from './dropdown-menu.module.css'

export { DropdownItem } from './dropdown-menu-item.tsx'
export { DropdownItemStyles, DropdownStyles, DropdownToggleStyles } from './dropdown-menu-styles.ts'

/** Sets the open state, or toggles it without an argument. */
type Toggle = (isOpen?: boolean) => void

export interface MenuState {
  open: boolean
  toggle: Toggle
}

interface MenuStateWithAction extends MenuState {
  actionDisabled: boolean
}

interface DropdownMenuProps {
  /** Without items, the menu cannot open. */
  items?: ReactNode | ((state: MenuState) => ReactNode)
  customToggle?(state: MenuStateWithAction): ReactNode
  /** Called on clicks outside the menu, and decides whether it closes. Without it, every click closes the menu. */
  onClickOutside?(state: MenuState): void
  /**
   * These three have no effect any more. They kept the menu from being clipped, but now it is above the page and flips
   * at the edge of the window by itself.
   */
  enabledAutoPosition?: boolean
  scrollAreaWidth?: number
  scrollAreaHeight?: number
  actionDisabled?: boolean
  onMouseEnter?(state: MenuStateWithAction): void
  onMouseLeave?(state: MenuStateWithAction): void
  clickData?: string
  /** For the menu panel, like `dropdownClassName`. */
  style?: CSSProperties
  dropdownClassName?: string
  className?: string
}

export function DropdownMenu(props: DropdownMenuProps) {
  const { items, customToggle, onClickOutside, actionDisabled = false } = props
  const [wantsOpen, setWantsOpen] = useState(false)
  const hasItems = Boolean(items)
  const open = wantsOpen && hasItems

  const toggle: Toggle = (isOpen) => {
    if (hasItems) setWantsOpen((isOpenNow) => isOpen ?? !isOpenNow)
  }
  const state = { open, toggle, actionDisabled }

  // When its items disappear, the menu closes, and stays closed when they return.
  if (wantsOpen && !hasItems) setWantsOpen(false)

  const { whole, panel, handleKey } = useMenu({
    isOpen: open,
    toggle,
    onWindowClick(isInside) {
      if (!onClickOutside) toggle(false)
      else if (!isInside) onClickOutside({ open, toggle })
    },
  })

  return (
    <div
      ref={whole}
      className={clsx(styles.dropdown, props.className)}
      onMouseEnter={() => props.onMouseEnter?.(state)}
      onMouseLeave={() => props.onMouseLeave?.(state)}
      onKeyDown={handleKey}
      {...{ [CLICK_DATA_ATTRIBUTE]: props.clickData }}
    >
      {customToggle ? customToggle(state) : <ActionButton {...state} hasItems={hasItems} />}
      {open && (
        <Floating
          ref={panel}
          anchor={whole}
          role="menu"
          className={clsx('menuPanel', styles.dropdownMenu, props.dropdownClassName)}
          style={props.style}
        >
          <InMenu value>{typeof items === 'function' ? items({ toggle, open }) : items}</InMenu>
        </Floating>
      )}
    </div>
  )
}

function ActionButton({
  open,
  toggle,
  actionDisabled,
  hasItems,
}: MenuStateWithAction & { hasItems: boolean }) {
  return (
    <button
      type="button"
      aria-label="Actions"
      aria-haspopup="menu"
      aria-expanded={open}
      // `active` must be the first class: screens look for it there.
      className={clsx(open && styles.active, styles.actionButton, 'iconButton')}
      disabled={!hasItems || actionDisabled}
      onClick={() => toggle()}
    >
      <ActionIcon size={16} fill className={clsx(!hasItems && styles.iconDisabled)} />
    </button>
  )
}

interface DropdownMenuWithItemsToggleProps {
  items(state: MenuState): ReactNode
  customToggle?(state: MenuState): ReactNode
  onClickOutside?(state: MenuState): void
  className?: string
}

/** A menu whose entries have to close it themselves. */
export const DropdownMenuWithItemsToggle = (props: DropdownMenuWithItemsToggleProps) => (
  <DropdownMenu {...props} />
)

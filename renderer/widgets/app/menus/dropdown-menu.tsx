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

/** Sets the open state, or flips it when it is not told. */
type Toggle = (isOpen?: boolean) => void

export interface MenuState {
  open: boolean
  toggle: Toggle
}

interface MenuStateWithAction extends MenuState {
  actionDisabled: boolean
}

interface DropdownMenuProps {
  /** Without them the menu cannot open. */
  items?: ReactNode | ((state: MenuState) => ReactNode)
  customToggle?(state: MenuStateWithAction): ReactNode
  /** Hears of clicks outside and decides; without it, any click closes the menu. */
  onClickOutside?(state: MenuState): void
  /**
   * These three once kept the panel inside what would have cut it off. It lies over the page now and turns by
   * itself where the window ends, so they say nothing any more.
   */
  enabledAutoPosition?: boolean
  scrollAreaWidth?: number
  scrollAreaHeight?: number
  actionDisabled?: boolean
  onMouseEnter?(state: MenuStateWithAction): void
  onMouseLeave?(state: MenuStateWithAction): void
  clickData?: string
  /** These two are for the panel. */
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

  // A menu that lost its items stays closed when they return.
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
      // Screens find an open toggle by the first of its classes.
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

/** A menu whose entries close it themselves. */
export const DropdownMenuWithItemsToggle = (props: DropdownMenuWithItemsToggleProps) => (
  <DropdownMenu {...props} />
)

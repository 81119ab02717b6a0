import clsx from 'clsx'
import { useLayoutEffect, useRef } from 'react'
import type { CSSProperties, KeyboardEvent, ReactNode } from 'react'

import { useRecordState } from '../../foundation/hooks/hooks.ts'
import {
  isClickInside,
  subscribeToResize,
  useFocusReturn,
  useWindowClick,
} from '../../foundation/overlay/overlay.ts'
import { CLICK_DATA_ATTRIBUTE } from '../../foundation/vocabulary/click-data.ts'
import { ActionIcon } from '../../icons/app/app-icons.ts'
import { moveFocusInMenu } from '../corelib/menu-keys.ts'
import styles from './dropdown-menu.module.css'
import { turnMenu } from './menu-placement.ts'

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
  enabledAutoPosition?: boolean
  actionDisabled?: boolean
  /** The area that the panel stays inside; the window unless said otherwise. */
  scrollAreaWidth?: number
  scrollAreaHeight?: number
  onMouseEnter?(state: MenuStateWithAction): void
  onMouseLeave?(state: MenuStateWithAction): void
  clickData?: string
  /** These two are for the panel. */
  style?: CSSProperties
  dropdownClassName?: string
  className?: string
}

export function DropdownMenu(props: DropdownMenuProps) {
  const { items, customToggle, onClickOutside, enabledAutoPosition = true, actionDisabled = false } = props
  const { scrollAreaWidth, scrollAreaHeight } = props
  const [menu, updateMenu] = useRecordState({ open: false, isRightPosition: false, isTopPosition: false })
  const root = useRef<HTMLDivElement>(null)
  const panel = useRef<HTMLDivElement>(null)
  const hasItems = Boolean(items)
  const open = menu.open && hasItems

  const toggle: Toggle = (isOpen) => {
    if (hasItems) updateMenu(({ open: isOpenNow }) => ({ open: isOpen ?? !isOpenNow }))
  }
  const state = { open, toggle, actionDisabled }

  // A menu that lost its items stays closed when they return.
  if (menu.open && !hasItems) updateMenu({ open: false })

  useFocusReturn(open)
  useWindowClick(open, (event) => {
    if (!onClickOutside) toggle(false)
    else if (!isClickInside(event, root.current)) onClickOutside({ open, toggle })
  })

  useLayoutEffect(() => {
    const place = () => {
      if (!root.current) return
      const { left, top } = root.current.getBoundingClientRect()
      updateMenu(
        turnMenu({
          left,
          top,
          panel: panel.current?.getBoundingClientRect(),
          limitWidth: scrollAreaWidth ?? window.innerWidth,
          limitHeight: scrollAreaHeight ?? window.innerHeight,
        }),
      )
    }
    if (open) place()
    return subscribeToResize(place)
  }, [open, items, scrollAreaWidth, scrollAreaHeight, updateMenu])

  function handleKey(event: KeyboardEvent) {
    if (!open) return
    if (event.key === 'Escape') toggle(false)
    else moveFocusInMenu(panel.current, event)
  }

  return (
    <div
      ref={root}
      className={clsx(
        styles.dropdown,
        enabledAutoPosition && menu.isRightPosition && styles.right,
        enabledAutoPosition && menu.isTopPosition && styles.top,
        props.className,
      )}
      onMouseEnter={() => props.onMouseEnter?.(state)}
      onMouseLeave={() => props.onMouseLeave?.(state)}
      onKeyDown={handleKey}
      {...{ [CLICK_DATA_ATTRIBUTE]: props.clickData }}
    >
      {customToggle ? customToggle(state) : <ActionButton {...state} hasItems={hasItems} />}
      {open && (
        <div ref={panel} className={clsx(styles.dropdownMenu, props.dropdownClassName)} style={props.style}>
          {typeof items === 'function' ? items({ toggle, open }) : items}
        </div>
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
      className={clsx(open && styles.active, styles.actionButton)}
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

/** A menu that always opens to the same side. */
export const DropdownMenuWithItemsToggle = (props: DropdownMenuWithItemsToggleProps) => (
  <DropdownMenu {...props} enabledAutoPosition={false} />
)

import { useEffect, useEffectEvent, useLayoutEffect } from 'react'
import type { KeyboardEvent, ReactNode, RefObject } from 'react'
import { createPortal } from 'react-dom'

import { useWindowSize } from '../../foundation/hooks/hooks.ts'
import { isMenuFlipped, placeLayeredMenu } from './dropdown-placement.ts'
import type { DropdownContentWidth, Sides } from './dropdown-placement.ts'

const LAYER_ID = 'dropdownPortal'
const MARGIN_ABOVE = 4

interface MenuProps {
  menu: RefObject<HTMLDivElement | null>
  whole: RefObject<HTMLDivElement | null>
  field: RefObject<HTMLDivElement | null>
  isMoved?: boolean
  onKeyDown(event: KeyboardEvent): void
  children: ReactNode
}

/** Below the toggle, in the page itself. */
export function MenuInPlace({ menu, field, isMoved, onKeyDown, children }: MenuProps) {
  useWindowSize()
  useLayoutEffect(() => {
    if (!isMoved || !menu.current || !field.current) return
    const height = heightOfContent(menu.current)
    setTop(menu.current, isFlipped(field.current, height) ? -(height + MARGIN_ABOVE) : null)
  })
  return (
    <div ref={menu} className="dropdownMenuInPlace" onKeyDown={onKeyDown}>
      {children}
    </div>
  )
}

interface LayeredMenuProps extends MenuProps {
  width: DropdownContentWidth
  onWheel(): void
}

/** Over the whole page, where nothing cuts it off. It does not follow a scrolled page, so the wheel closes it. */
export function LayeredMenu({ menu, whole, field, width, onWheel, onKeyDown, children }: LayeredMenuProps) {
  const { width: windowWidth } = useWindowSize()
  const close = useEffectEvent(onWheel)

  useEffect(() => {
    const onTurn = () => close()
    window.addEventListener('wheel', onTurn, { passive: true })
    return () => window.removeEventListener('wheel', onTurn)
  }, [])

  useLayoutEffect(() => {
    if (!menu.current || !whole.current || !field.current) return
    const content = menu.current.firstElementChild?.getBoundingClientRect()
    const size = { width: content?.width ?? 0, height: content?.height ?? 0 }
    const place = placeLayeredMenu({
      dropdown: inPage(whole.current.getBoundingClientRect()),
      menu: size,
      isFlipped: isFlipped(field.current, size.height),
      width,
      windowWidth: windowWidth ?? 0,
    })
    setPlace(menu.current, place)
  })

  return createPortal(
    <div ref={menu} className="dropdownLayer" onKeyDown={onKeyDown}>
      {children}
    </div>,
    getLayer(),
  )
}

/** One element for the layered menus of the whole page, made on first need. */
function getLayer(): HTMLElement {
  const present = document.getElementById(LAYER_ID)
  if (present) return present
  const layer = document.createElement('div')
  layer.id = LAYER_ID
  document.body.append(layer)
  return layer
}

const heightOfContent = (menu: Element): number => menu.firstElementChild?.getBoundingClientRect().height ?? 0

const isFlipped = (field: Element, menuHeight: number): boolean =>
  isMenuFlipped({ toggle: field.getBoundingClientRect(), menuHeight, windowHeight: window.innerHeight })

const inPage = ({ left, top, right, bottom }: Sides): Sides => ({
  left: left + window.scrollX,
  top: top + window.scrollY,
  right: right + window.scrollX,
  bottom: bottom + window.scrollY,
})

function setTop(menu: HTMLElement, top: number | null) {
  menu.style.top = top === null ? '' : `${top}px`
}

function setPlace(menu: HTMLElement, place: ReturnType<typeof placeLayeredMenu>) {
  for (const property of ['left', 'top', 'right', 'width'] as const) {
    const value = place[property]
    menu.style[property] = value === undefined ? '' : `${value}px`
  }
}

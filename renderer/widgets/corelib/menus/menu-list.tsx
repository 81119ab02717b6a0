import '../../menu.css'
import clsx from 'clsx'
import { useImperativeHandle, useLayoutEffect, useRef } from 'react'
import type { ComponentProps, ReactNode } from 'react'

import { isLoadingItemInView } from '../../../foundation/page-utilities/page-utilities.tsx'
import { ThreeDotsLoading } from '../waiting/three-dots-loading.tsx'

interface MenuListProps extends ComponentProps<'div'> {
  /** Shown instead of entries. */
  note?: ReactNode
  /** Shows three dots at the end of the list, because more entries exist or are loading. */
  isWaiting?: boolean | undefined
  /** Called whenever the member scrolls to the end of the list. */
  onReachEnd?: (() => void) | undefined
}

/** A list of choices of any length. */
export function MenuList(props: MenuListProps) {
  const { note, isWaiting = false, onReachEnd, ref, className, children, ...attributes } = props
  const list = useRef<HTMLDivElement>(null)
  const end = useRef<HTMLDivElement>(null)
  useImperativeHandle(ref, () => list.current!)
  useLayoutEffect(() => showChosen(list.current!), [])
  return (
    <div
      {...attributes}
      ref={list}
      className={clsx('menuPanel isList', className)}
      onScroll={() => isLoadingItemInView(list, end) && onReachEnd?.()}
    >
      {children}
      {note && <div className="menuNote">{note}</div>}
      <div ref={end} className={clsx(isWaiting && 'menuNote')}>
        {isWaiting && <ThreeDotsLoading loadingSize="sm" />}
      </div>
    </div>
  )
}

/** Scrolls to the current choice when the list opens. */
function showChosen(list: HTMLElement) {
  const chosen = list.querySelector(
    '[aria-pressed=true], [role=menuitemradio][aria-checked=true], [aria-selected=true]',
  )
  if (!chosen) return
  const distance = chosen.getBoundingClientRect().top - list.getBoundingClientRect().top
  list.scrollTop += distance - list.clientHeight / 2
}

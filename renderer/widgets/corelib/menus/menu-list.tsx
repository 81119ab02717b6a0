import '../../menu.css'
import clsx from 'clsx'
import { useImperativeHandle, useLayoutEffect, useRef } from 'react'
import type { ComponentProps, ReactNode } from 'react'

import { isLoadingItemInView } from '../../../foundation/page-utilities/page-utilities.tsx'
import { ThreeDotsLoading } from '../waiting/three-dots-loading.tsx'

interface MenuListProps extends ComponentProps<'div'> {
  /** Stands in place of entries. */
  note?: ReactNode
  /** Three dots end the list: more entries are there, or on their way. */
  isWaiting?: boolean | undefined
  /** Called whenever the list is scrolled to its end. */
  onReachEnd?: (() => void) | undefined
}

/** A list of choices, as long as it takes. */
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

/** A list opens where its choice stands. */
function showChosen(list: HTMLElement) {
  const chosen = list.querySelector(
    '[aria-pressed=true], [role=menuitemradio][aria-checked=true], [aria-selected=true]',
  )
  if (!chosen) return
  const distance = chosen.getBoundingClientRect().top - list.getBoundingClientRect().top
  list.scrollTop += distance - list.clientHeight / 2
}

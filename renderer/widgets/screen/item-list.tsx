import './item-list.css'
import clsx from 'clsx'
import type { ReactNode } from 'react'

interface ItemListProps {
  /** Lines part the rows, which are higher then. */
  isRuled?: boolean
  /** `ListItem`s */
  children: ReactNode
}

/** Rows whose texts align with what stands above, so the list hangs out on both sides. It scrolls if it must. */
export const ItemList = ({ isRuled = false, children }: ItemListProps) => (
  <div className={clsx('itemList', isRuled && 'isRuled')}>{children}</div>
)

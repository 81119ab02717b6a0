import './item-list.css'
import clsx from 'clsx'
import type { ReactNode } from 'react'

interface ItemListProps {
  /** Separates the rows by lines, and makes them higher. */
  isRuled?: boolean
  /** `ListItem`s */
  children: ReactNode
}

/**
 * A list that scrolls when it has to. It is wider than the content above, so that the texts in its rows align with
 * that content.
 */
export const ItemList = ({ isRuled = false, children }: ItemListProps) => (
  <div className={clsx('itemList', isRuled && 'isRuled')}>{children}</div>
)

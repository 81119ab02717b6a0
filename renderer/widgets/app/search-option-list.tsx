import clsx from 'clsx'
import { useRef } from 'react'
import type { ReactNode } from 'react'

import { isLoadingItemInView } from '../../foundation/page-utilities/page-utilities.tsx'
import { t } from '../../texts/texts.ts'
import { ThreeDotsLoading } from '../corelib/three-dots-loading.tsx'
import styles from './select.module.css'

export interface SearchOption {
  value: string
  label: string
  /** Draws the row in place of the label. */
  renderOption?: ReactNode
}

export const LoadingList = () => (
  <div className={clsx(styles.floatingList, styles.loadingList)}>
    <ThreeDotsLoading loadingSize="sm" />
  </div>
)

/** By which the field tells a screen reader of the marked row. */
export const optionIdOf = (listId: string, index: number): string => `${listId}-${index}`

interface OptionListProps {
  id: string
  options: readonly SearchOption[]
  text: string
  chosen: SearchOption | null
  marked: number
  onChoose(option: SearchOption): void
  isLoading?: boolean
  hasMoreData?: boolean
  onLoadMore?(): void
}

export function OptionList(props: OptionListProps) {
  const { id, options, text, chosen, marked, onChoose, isLoading, hasMoreData, onLoadMore } = props
  const list = useRef<HTMLDivElement>(null)
  const loadingRow = useRef<HTMLDivElement>(null)
  const hasNothing = options.length === 0 && text !== ''
  if (options.length === 0 && !hasNothing && !hasMoreData) return null
  return (
    <div
      ref={list}
      id={id}
      role="listbox"
      className={clsx(styles.floatingList, styles.optionList)}
      // Its scroll bar must not take the focus from the field, or the list would close.
      onMouseDown={(event) => event.target === event.currentTarget && event.preventDefault()}
      onScroll={() => isLoadingItemInView(list, loadingRow) && onLoadMore?.()}
    >
      {options.map((option, index) => (
        <div
          key={option.value}
          id={optionIdOf(id, index)}
          role="option"
          aria-selected={option.value === chosen?.value}
          className={clsx(
            styles.optionWrapper,
            option.value === chosen?.value && styles.isSelected,
            index === marked && styles.marked,
          )}
          // A click would come too late: the field has lost the focus by then and closed the list.
          onMouseDown={() => onChoose(option)}
        >
          {option.renderOption ?? option.label}
        </div>
      ))}
      {hasNothing && <div className={styles.loadingList}>{t('AppComponent.noResultsFound')}</div>}
      {(hasMoreData || isLoading) && (
        <div ref={hasMoreData ? loadingRow : undefined} className={styles.loadingList}>
          <ThreeDotsLoading />
        </div>
      )}
    </div>
  )
}

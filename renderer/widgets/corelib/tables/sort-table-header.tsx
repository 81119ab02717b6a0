import './table.css'
import clsx from 'clsx'
import type { ReactNode } from 'react'
import { useLocation } from 'react-router'

import { getSortByParamKey, getSortByParamValue, SortRule } from '../../../../shared/text/query.ts'
import { SortIcon } from '../../../icons/core/core-icons.ts'

interface SortTableHeaderProps {
  /** The backend's name for the field. */
  sortKey: string
  children?: ReactNode
  /** Receives the address's query with the new sort order. */
  onClick?(query: URLSearchParams): void
  className?: string
  isLoading?: boolean
  disabled?: boolean
}

/**
 * The sort order is stored only in the address. An unsorted column counts as ascending, so the first click sorts it in
 * descending order.
 */
export function SortTableHeader(props: SortTableHeaderProps) {
  const { sortKey, children, onClick, className, isLoading = false, disabled = false } = props
  const { search } = useLocation()
  const isSorted = getSortByParamKey(search) === sortKey
  const direction = isSorted ? getSortByParamValue(search) : SortRule.asc

  function sort() {
    const query = new URLSearchParams(search)
    const next = direction === SortRule.asc ? SortRule.desc : SortRule.asc
    query.set('sortBy', `${sortKey}:${next}`)
    onClick?.(query)
  }

  return (
    <button
      type="button"
      className={clsx('sortTableHeader', isSorted && 'isSorted', className)}
      disabled={disabled}
      onClick={isLoading ? undefined : sort}
    >
      <span className="sortTableTitle">{children}</span>
      <SortIcon direction={isSorted && direction === SortRule.asc ? 'up' : 'down'} />
    </button>
  )
}

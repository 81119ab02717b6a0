import './pagination.css'
import clsx from 'clsx'
import type { ReactNode } from 'react'

import type { Paging } from '../../../../shared/request/pagination.ts'
import { ChevronIcon, DoubleChevronIcon } from '../../../icons/core/core-icons.ts'
import { RichText } from '../../../texts/texts.ts'
import { Button } from '../button.tsx'
import { getCurrentPage } from './page-query.ts'

interface PaginationProps {
  /** Counted from 1. */
  currentPage: number
  changePage(page: number): void
  limitPerPage?: number
  totalData?: number
  pagination?: Pick<Paging, 'next'>
  /** The duration of the search. */
  time?: string
  isPaginationDisabled?: boolean
  className?: string
}

/**
 * For lists that may or may not know their length. Without a length, there are no buttons for the first and last page.
 */
export function Pagination(props: PaginationProps) {
  const { currentPage, changePage, limitPerPage, totalData, pagination, time, className } = props
  const isOff = props.isPaginationDisabled ?? false
  const hasTotal = Boolean(limitPerPage) && totalData !== undefined
  const pageCount = hasTotal ? Math.ceil(totalData / limitPerPage!) : 0
  const isAtStart = isOff || currentPage === 1
  // The current page may be beyond the last one, when a colleague has deleted rows.
  const isAtEnd = pageCount !== 0 && currentPage >= pageCount
  const isNextOff = isOff || isAtEnd || pagination?.next === '' || totalData === 0
  const isLastOff = isOff || currentPage >= pageCount
  return (
    <div className={clsx('pagination', className)}>
      {hasTotal && <PageButton to="first" disabled={isAtStart} onClick={() => changePage(1)} />}
      <PageButton to="previous" disabled={isAtStart} onClick={() => changePage(currentPage - 1)} />
      <CurrentPage page={currentPage} />
      <PageButton to="next" disabled={isNextOff} onClick={() => changePage(currentPage + 1)} />
      {hasTotal && <PageButton to="last" disabled={isLastOff} onClick={() => changePage(pageCount)} />}
      {time && (
        <span className="paginationTime">
          <RichText i18nKey="pagination.executionTime" values={{ totalData: totalData ?? 0, time }} />
        </span>
      )}
    </div>
  )
}

interface PaginationNoTotalDataProps {
  paging?: Paging
  currentPage: number
  isLoading?: boolean
  onChangePage(page: number): void
  isHideFirstLastButton?: boolean
  className?: string
}

/** For lists that only have links to their other pages. */
export function PaginationNoTotalData(props: PaginationNoTotalDataProps) {
  const { paging, currentPage, isLoading = false, onChangePage, isHideFirstLastButton = true } = props
  const canGo = (link: keyof Paging) => !isLoading && Boolean(paging?.[link])
  const canGoBack = (link: keyof Paging) => canGo(link) && currentPage > 1

  function goToLast() {
    const query = paging?.last.split('?')[1] ?? ''
    const named = new URLSearchParams(query)
    if (named.get('limit') && named.get('offset')) onChangePage(getCurrentPage(query))
  }

  return (
    <div className={clsx('pagination', props.className)}>
      {!isHideFirstLastButton && (
        <PageButton to="first" disabled={!canGoBack('first')} onClick={() => onChangePage(1)} />
      )}
      <PageButton
        to="previous"
        disabled={!canGoBack('previous')}
        onClick={() => onChangePage(currentPage - 1)}
      />
      <CurrentPage page={currentPage} />
      <PageButton to="next" disabled={!canGo('next')} onClick={() => onChangePage(currentPage + 1)} />
      {!isHideFirstLastButton && <PageButton to="last" disabled={!canGo('last')} onClick={goToLast} />}
    </div>
  )
}

const CurrentPage = ({ page }: { page: number }) => (
  <span className="paginationPage">
    <RichText i18nKey="pagination.page" values={{ currentPage: page }} components={{ 1: <b /> }} />
  </span>
)

const buttons: Record<'first' | 'previous' | 'next' | 'last', [title: string, icon: ReactNode]> = {
  first: ['First page', <DoubleChevronIcon key="icon" iconDirection="left" />],
  previous: ['Previous page', <ChevronIcon key="icon" iconDirection="left" size={16} />],
  next: ['Next page', <ChevronIcon key="icon" iconDirection="right" size={16} />],
  last: ['Last page', <DoubleChevronIcon key="icon" iconDirection="right" />],
}

interface PageButtonProps {
  to: keyof typeof buttons
  disabled: boolean
  onClick(): void
}

export function PageButton({ to, disabled, onClick }: PageButtonProps) {
  const [title, icon] = buttons[to]
  return (
    <Button
      buttonVariant="text"
      buttonSize="small"
      className="paginationButton"
      title={title}
      icon={icon}
      disabled={disabled}
      onClick={() => onClick()}
    />
  )
}

import { useState } from 'react'

import { InputStyles, PageButton } from '../../widgets/screen/screen.ts'
import styles from './list.module.css'

interface PaginationProps {
  page: number
  /** Null until the list has loaded. */
  lastPage: number | null
  /** True while the list or another page is loading. */
  disabled: boolean
  onChange(page: number): void
}

/** Unlike the pagination of other lists, this one lets members type a page number. */
export function Pagination({ page, lastPage, disabled, onChange }: PaginationProps) {
  const [typed, setTyped] = useState<string | null>(null)
  const isFirst = disabled || page <= 1
  const isLast = disabled || lastPage === null || page >= lastPage

  function submit() {
    setTyped(null)
    const wanted = parseInt(typed ?? String(page), 10)
    if (!disabled && !Number.isNaN(wanted)) onChange(wanted)
  }
  return (
    <nav aria-label="Pages of the list" className={styles.pagination}>
      <PageButton to="first" disabled={isFirst} onClick={() => onChange(1)} />
      <PageButton to="previous" disabled={isFirst} onClick={() => onChange(page - 1)} />
      <label className={styles.pageField}>
        Page
        <input
          aria-label="Page"
          inputMode="numeric"
          className={InputStyles.input}
          disabled={disabled}
          value={typed ?? page}
          onChange={({ target }) => setTyped(target.value)}
          onBlur={() => setTyped(null)}
          onKeyDown={({ key }) => key === 'Enter' && submit()}
        />
        {lastPage !== null && `of ${lastPage}`}
      </label>
      <PageButton to="next" disabled={isLast} onClick={() => onChange(page + 1)} />
      <PageButton to="last" disabled={isLast} onClick={() => lastPage && onChange(lastPage)} />
    </nav>
  )
}

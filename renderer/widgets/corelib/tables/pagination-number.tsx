import './pagination.css'
import clsx from 'clsx'
import { useId, useState } from 'react'
import type { FormEvent } from 'react'

import { ChevronIcon } from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'
import { Button } from '../button.tsx'
import { Input } from '../fields/field.tsx'

/** Pages that are this far from the current one are replaced by "...". */
const DISTANCE = 3

interface PaginationNumberProps {
  currentPage: number
  changePage(page: number): void
  totalPage: number
  className?: string
}

export function PaginationNumber({ currentPage, changePage, totalPage, className }: PaginationNumberProps) {
  const pages = Array.from({ length: totalPage || 0 }, (_, index) => index + 1)
  const near = pages.filter((page) => Math.abs(page - currentPage) <= DISTANCE)
  return (
    <div className={clsx('pagination', className)}>
      <Button
        buttonVariant="secondary"
        buttonSize="small"
        title="Previous page"
        icon={<ChevronIcon iconDirection="left" size={16} useDefaultColor={false} />}
        disabled={currentPage <= 1}
        onClick={() => changePage(currentPage - 1)}
      />
      {near.map((page) =>
        Math.abs(page - currentPage) === DISTANCE ? (
          <Button key={page} buttonVariant="text" buttonSize="small">
            ...
          </Button>
        ) : (
          <Button
            key={page}
            buttonVariant="text"
            buttonSize="small"
            className={clsx(page === currentPage && 'paginationSelected')}
            onClick={() => changePage(page)}
          >
            {page}
          </Button>
        ),
      )}
      <Button
        buttonVariant="secondary"
        buttonSize="small"
        title="Next page"
        icon={<ChevronIcon iconDirection="right" size={16} useDefaultColor={false} />}
        disabled={currentPage >= totalPage}
        onClick={() => changePage(currentPage + 1)}
      />
      <GoToPage totalPage={totalPage} changePage={changePage} />
    </div>
  )
}

type GoToPageProps = Pick<PaginationNumberProps, 'totalPage' | 'changePage'>

function GoToPage({ totalPage, changePage }: GoToPageProps) {
  const [text, setText] = useState('')
  const id = useId()
  const isPage = (value: string) => value.trim() !== '' && Number(value) >= 1 && Number(value) <= totalPage

  function go(event: FormEvent) {
    event.preventDefault()
    if (isPage(text)) changePage(Number(text))
  }

  return (
    <form className="paginationGoTo" onSubmit={go}>
      <label htmlFor={id}>GO TO PAGE</label>
      <Input
        inputProps={{
          id,
          value: text,
          onChange: ({ target }) => {
            if (target.value === '' || isPage(target.value)) setText(target.value)
          },
        }}
      />
      <Button
        buttonVariant="secondary"
        buttonSize="small"
        disabled={!isPage(text)}
        onClick={() => changePage(Number(text))}
      >
        {t('pagination.go')}
      </Button>
    </form>
  )
}

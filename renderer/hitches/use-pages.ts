import { useState } from 'react'

const ROWS_PER_PAGE = 20

/** The current page of a list. Goes back to page 1 when `question` changes. */
export function usePages(question: object) {
  const [page, changePage] = useState(1)
  const [asked, setAsked] = useState(question)
  if (JSON.stringify(question) !== JSON.stringify(asked)) {
    setAsked(question)
    changePage(1)
  }
  return { page, changePage, offset: (page - 1) * ROWS_PER_PAGE, limit: ROWS_PER_PAGE }
}

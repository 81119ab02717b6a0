import { use } from 'react'
import type { ComponentProps, ReactNode } from 'react'

import { SortTableHeader } from './sort-table-header.tsx'
import { TableHeader } from './table-cells.tsx'
import { TableControlHookContext } from './table-control.ts'

interface SortHeadProps extends ComponentProps<typeof TableHeader> {
  /** The field as the backend names it. */
  sortKey: string
  /** Receives the address's query with the new order in it. */
  onSort(query: URLSearchParams): void
  /** Stands after the title. */
  after?: ReactNode
}

/** The head of a column by which the rows can be sorted. Under the pointer the whole column lights up. */
export function SortHead({ sortKey, onSort, after, children, ...header }: SortHeadProps) {
  const control = use(TableControlHookContext)
  return (
    <TableHeader
      {...header}
      tableControlConfig={{ columnStylingTag: sortKey }}
      onMouseOver={() => control?.addColumnStyle(sortKey, 'highlight')}
      onMouseOut={() => control?.removeColumnStyle(sortKey, 'highlight')}
    >
      <SortTableHeader sortKey={sortKey} onClick={onSort}>
        {children}
      </SortTableHeader>
      {after}
    </TableHeader>
  )
}

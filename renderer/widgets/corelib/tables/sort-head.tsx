import { use } from 'react'
import type { ComponentProps, ReactNode } from 'react'

import { SortTableHeader } from './sort-table-header.tsx'
import { TableHeader } from './table-cells.tsx'
import { TableControlHookContext } from './table-control.ts'

interface SortHeadProps extends ComponentProps<typeof TableHeader> {
  /** The backend's name for the field. */
  sortKey: string
  /** Receives the address's query with the new sort order. */
  onSort(query: URLSearchParams): void
  /** Shown after the title. */
  after?: ReactNode
}

/** The header of a sortable column. Hovering it highlights the whole column. */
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

import { createContext, use, useMemo, useState } from 'react'

import { Enum, type NameOf } from '../../../../shared/core/enum.ts'

/** Looks that a whole column can take; each is also its class name. */
export const TableStyles = Enum('highlight', 'sort', 'filter', 'hasFilter')
export type TableStyle = NameOf<typeof TableStyles>

type ColumnStyles = ReadonlyMap<string, ReadonlySet<string>>

/** Shares the looks of columns between their header and their cells. */
export interface TableControl {
  columnStyle: ColumnStyles
  addColumnStyle(column: string, style: TableStyle): void
  removeColumnStyle(column: string, style: TableStyle): void
  /** As a list of classes. */
  getColumnStyle(column: string): string
}

/** Cells outside a provider take no looks of their column. */
export const TableControlHookContext = createContext<TableControl | null>(null)

export function useTableControl(): TableControl {
  const [columnStyle, setColumnStyle] = useState<ColumnStyles>(new Map())
  return useMemo(() => {
    const change = (column: string, edit: (styles: Set<string>) => unknown) =>
      setColumnStyle((current) => {
        const styles = new Set(current.get(column))
        edit(styles)
        return new Map(current).set(column, styles)
      })
    return {
      columnStyle,
      addColumnStyle: (column, style) => change(column, (styles) => styles.add(style)),
      removeColumnStyle: (column, style) => change(column, (styles) => styles.delete(style)),
      getColumnStyle: (column) => [...(columnStyle.get(column) ?? [])].join(' '),
    }
  }, [columnStyle])
}

export interface TableControlConfig {
  /** Names the column, normally by its sort key. */
  columnStylingTag?: string
  isSortActive?: boolean
  isFilterActive?: boolean
}

/** The classes of one cell or header. */
export function useColumnLook(config: TableControlConfig | undefined): (string | false | undefined)[] {
  const control = use(TableControlHookContext)
  const tag = config?.columnStylingTag
  return [
    tag === undefined ? undefined : control?.getColumnStyle(tag),
    config?.isSortActive && TableStyles.sort,
    config?.isFilterActive && TableStyles.filter,
  ]
}

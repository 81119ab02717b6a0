import { createContext, use, useMemo, useState } from 'react'

import { Enum, type NameOf } from '../../../../shared/core/enum.ts'

/** Styles for a whole column. The values are also class names. */
export const TableStyles = Enum('highlight', 'sort', 'filter', 'hasFilter')
export type TableStyle = NameOf<typeof TableStyles>

type ColumnStyles = ReadonlyMap<string, ReadonlySet<string>>

/** Shares the styles of a column between its header and its cells. */
export interface TableControl {
  columnStyle: ColumnStyles
  addColumnStyle(column: string, style: TableStyle): void
  removeColumnStyle(column: string, style: TableStyle): void
  /** The class names, separated by spaces. */
  getColumnStyle(column: string): string
}

/** Without a provider, cells ignore the styles of their column. */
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
  /** Identifies the column, usually by its sort key. */
  columnStylingTag?: string
  isSortActive?: boolean
  isFilterActive?: boolean
}

/** The class names of one cell or header. */
export function useColumnLook(config: TableControlConfig | undefined): (string | false | undefined)[] {
  const control = use(TableControlHookContext)
  const tag = config?.columnStylingTag
  return [
    tag === undefined ? undefined : control?.getColumnStyle(tag),
    config?.isSortActive && TableStyles.sort,
    config?.isFilterActive && TableStyles.filter,
  ]
}

/** The widths, in CSS pixels, to which the member has dragged columns: one entry for every table of the page. */
import { dictionary, number } from '../../../../shared/core/codec.ts'
import { keptHere } from '../../hooks/hooks.ts'

const widths = keptHere('table_column_width', dictionary(number), {})

/** 0 for a column that was never dragged. */
export const loadColumnWidth = (id: string): number => widths.get()[id] ?? 0

export const saveColumnWidth = (id: string, width: number): void =>
  widths.set({ ...widths.get(), [id]: width })

export function forgetColumnWidth(id: string): void {
  const { [id]: _forgotten, ...others } = widths.get()
  widths.set(others)
}

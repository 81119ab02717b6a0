/** Column widths that the member has set by dragging, in CSS pixels. All tables share one entry of local storage. */
import { dictionary, number } from '../../../../shared/core/codec.ts'
import { keptHere } from '../../hooks/hooks.ts'

const widths = keptHere('table_column_width', dictionary(number), {})

/** 0 for a column that was never resized. */
export const loadColumnWidth = (id: string): number => widths.get()[id] ?? 0

export const saveColumnWidth = (id: string, width: number): void =>
  widths.set({ ...widths.get(), [id]: width })

export function forgetColumnWidth(id: string): void {
  const { [id]: _forgotten, ...others } = widths.get()
  widths.set(others)
}

/** The widths, in CSS pixels, to which the member has dragged columns: one entry for every table of the page. */
import { decodeJson, dictionary, number } from '../../../../shared/core/codec.ts'

const STORAGE_KEY = 'table_column_width'

/** Null when the entry cannot be understood. */
const read = (): Record<string, number> | null =>
  decodeJson(dictionary(number), localStorage.getItem(STORAGE_KEY) ?? '{}')

const write = (widths: Record<string, number>): void =>
  localStorage.setItem(STORAGE_KEY, JSON.stringify(widths))

/** 0 for a column that was never dragged. */
export const loadColumnWidth = (id: string): number => read()?.[id] ?? 0

export const saveColumnWidth = (id: string, width: number): void => write({ ...read(), [id]: width })

export function forgetColumnWidth(id: string): void {
  const { [id]: _forgotten, ...others } = read() ?? {}
  write(others)
}

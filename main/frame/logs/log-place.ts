import { service } from '../hub.ts'

export interface LogPlace {
  folder: string
  /** The time of this start as it stands in the names of its files. */
  startTime: string
}
export const logPlace = service<LogPlace>('log place')

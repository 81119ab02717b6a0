import { service } from '../hub.ts'

export interface LogPlace {
  folder: string
  /** The time of this start, as used in file names. */
  startTime: string
}
export const logPlace = service<LogPlace>('log place')

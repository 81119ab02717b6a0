import { partLog } from './scoped-log.ts'

/** The hub's own life: its start, its window and its end. */
export const log = partLog('main.application')

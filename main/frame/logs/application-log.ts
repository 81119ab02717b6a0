import { partLog } from './scoped-log.ts'

/** Logs the start, the window and the end of the hub. */
export const log = partLog('main.application')

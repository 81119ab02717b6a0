import { partLog } from './scoped-log.ts'

/** Logs the start, the window and the end of the hub. */
export const applicationLog = partLog('main.application')

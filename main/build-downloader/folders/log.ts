/*
 * Creates the log that the disk queries and the loading of the folder list share.
 */
import { partLog } from '../../frame/logs/logs.ts'

export const diskSpaceLog = partLog('checkDiskSpace')

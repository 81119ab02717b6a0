import { partLog } from '../../frame/logs/logs.ts'

export const log = partLog('checkDiskSpace')

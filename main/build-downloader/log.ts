import { partLog } from '../frame/logs/logs.ts'

export const downloadLog = partLog('downloadManager')

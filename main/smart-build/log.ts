import { partLog } from '../frame/logs/logs.ts'

/** The manager's work on one build, step by step. */
export const smartBuildLog = partLog('smartBuildManager')
/** What the manager decides by itself. Support's filters know the two apart by their first letter. */
export const managerLog = partLog('SmartBuildManager')

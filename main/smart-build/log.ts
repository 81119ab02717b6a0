import { partLog } from '../frame/logs/logs.ts'

/** The manager's work on one build, step by step. */
export const smartBuildLog = partLog('smartBuildManager')
/**
 * Decisions of the manager itself. The filters of the support team rely on the capital first letter to distinguish the
 * two.
 */
export const managerLog = partLog('SmartBuildManager')

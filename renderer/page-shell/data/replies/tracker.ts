/** What the studio's issue tracker offers when a member files an issue. */
import {
  fetchJiraAssigneeList,
  fetchJiraFixVersionsList,
  fetchJiraIssueLinkTypesList,
  fetchJiraLabelList,
  fetchJiraPriorityList,
  fetchJiraStatusList,
  fetchProjectList,
  updateJiraBoard,
} from '../../../../shared/api/project-boards/operations.ts'
import { fetchState, mutation, once, retried } from '../../../foundation/backend/backend.ts'
import { freshErrors } from './screen-errors.ts'

export const useProjectList = fetchState(retried(fetchProjectList), freshErrors)
export const useJiraStatusList = fetchState(retried(fetchJiraStatusList), freshErrors)
export const useJiraPriorityList = fetchState(retried(fetchJiraPriorityList), freshErrors)
export const useJiraAssigneeList = fetchState(retried(fetchJiraAssigneeList), freshErrors)
export const useJiraLabelList = fetchState(retried(fetchJiraLabelList), freshErrors)
export const useJiraFixVersionsList = fetchState(retried(fetchJiraFixVersionsList), freshErrors)
export const useJiraIssueLinkTypesList = fetchState(retried(fetchJiraIssueLinkTypesList), freshErrors)

/** Links a game to a project of the tracker. */
export const useUpdateJiraBoard = mutation(once(updateJiraBoard), freshErrors)

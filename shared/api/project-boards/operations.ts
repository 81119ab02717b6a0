import { anything, list } from '../../core/codec.ts'
import { operation, rest } from '../operation/operation.ts'
import {
  JiraAssigneeCodec,
  JiraFixVersionsResponseCodec,
  JiraIssueLinkTypesResponseCodec,
  JiraLabelCodec,
  JiraPriorityCodec,
  JiraStatusCodec,
  ProjectCodec,
} from './records.ts'

const PLATFORM = 'profiling/namespaces/{namespace}/thirdpartyplatforms/{platformId}'
const PROJECT = `${PLATFORM}/projects/{projectId}` as const

export const fetchProjectList = operation(`GET ${PLATFORM}/projects`, list(ProjectCodec))
export const fetchJiraStatusList = operation(`GET ${PROJECT}/transitions`, list(JiraStatusCodec))
export const fetchJiraPriorityList = operation(`GET ${PROJECT}/priorities`, list(JiraPriorityCodec))
export const fetchJiraAssigneeList = operation(`GET ${PROJECT}/assignees`, list(JiraAssigneeCodec), {
  query: rest<{ query?: string }>(),
  emptyQuery: 'none',
})
export const fetchJiraLabelList = operation(`GET ${PLATFORM}/labels`, JiraLabelCodec)
export const fetchJiraFixVersionsList = operation(
  `GET ${PROJECT}/fix-versions`,
  list(JiraFixVersionsResponseCodec),
)
export const fetchJiraIssueLinkTypesList = operation(
  `GET ${PROJECT}/issue-link-types`,
  list(JiraIssueLinkTypesResponseCodec),
)

export interface Board {
  /** The game's current name and description. The backend clears them if they are missing. */
  name: string
  description: string
  projectId: string
  projectName: string
  platformName: string
}

/** Links a game to a tracker project. */
export const updateJiraBoard = operation('PUT profiling/namespaces/{namespace}/games/{gameId}', anything, {
  body: ({ name, description, projectId, projectName, platformName }: Board) => ({
    name,
    description,
    third_party_project_id: projectId,
    third_party_project_name: projectName,
    third_party_platform_name: platformName,
  }),
})

/**
 * Clears the tracker tokens that the service has cached. Call this before you unlink an account. The path really says
 * "namespace", not "namespaces".
 */
export const invalidateThirdpartyProfilingTokenCache = operation(
  'DELETE profiling/namespace/{namespace}/thirdpartyplatforms/{platformId}/caches',
  anything,
)

import { expect, test } from 'vitest'

import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { JiraAssigneeCodec } from './records.ts'

const of = { namespace: 'studio', platformId: 'atlassian', projectId: '10001' }
const PLATFORM = '/profiling/namespaces/studio/thirdpartyplatforms/atlassian'
const assignee = {
  accountId: 'a1',
  accountType: 'atlassian',
  name: 'ada',
  emailAddress: 'ada@studio.example',
  displayName: 'Ada',
  avatarUrls: { '48x48': '', '24x24': '', '16x16': '', '32x32': '' },
}

checkOperations('project-boards', operations, {
  fetchProjectList: {
    with: of,
    asks: `GET ${PLATFORM}/projects`,
    scripted: [{ id: '10001', key: 'COM', name: 'Comet' }],
  },
  fetchJiraStatusList: {
    with: of,
    asks: `GET ${PLATFORM}/projects/10001/transitions`,
    scripted: [{ id: '31', color_name: 'green', name: 'Done' }],
  },
  fetchJiraPriorityList: {
    with: of,
    asks: `GET ${PLATFORM}/projects/10001/priorities`,
    scripted: [{ id: '1', name: 'High', statusColor: '#f00', description: '', iconUrl: '' }],
  },
  fetchJiraAssigneeList: {
    with: { ...of, query: 'ada b' },
    asks: `GET ${PLATFORM}/projects/10001/assignees?query=ada+b`,
    scripted: [assignee],
  },
  fetchJiraLabelList: {
    with: of,
    asks: `GET ${PLATFORM}/labels`,
    scripted: { startAt: 0, total: 0, values: [] },
  },
  fetchJiraFixVersionsList: {
    with: of,
    asks: `GET ${PLATFORM}/projects/10001/fix-versions`,
    scripted: [{ description: '', id: '7', name: '1.0' }],
  },
  fetchJiraIssueLinkTypesList: {
    with: of,
    asks: `GET ${PLATFORM}/projects/10001/issue-link-types`,
    scripted: [{ id: '3', inward: 'is blocked by', name: 'Blocks', outward: 'blocks' }],
  },
  updateJiraBoard: {
    with: {
      namespace: 'studio',
      gameId: 'comet',
      name: 'Comet',
      description: '',
      projectId: '10001',
      projectName: 'Comet',
      platformName: 'atlassian',
    },
    asks: 'PUT /profiling/namespaces/studio/games/comet',
    body: {
      name: 'Comet',
      description: '',
      third_party_project_id: '10001',
      third_party_project_name: 'Comet',
      third_party_platform_name: 'atlassian',
    },
    scripted: null,
  },
  invalidateThirdpartyProfilingTokenCache: {
    with: of,
    asks: 'DELETE /profiling/namespace/studio/thirdpartyplatforms/atlassian/caches',
    scripted: null,
  },
})

test('an assignee needs every picture size', () => {
  expect(JiraAssigneeCodec.is({ ...assignee, avatarUrls: { '48x48': '' } })).toBe(false)
})

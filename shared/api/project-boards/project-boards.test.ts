/*
 * Pins down the requests that the tracker operations send, and the avatar rule of the assignee
 * codec. `checkOperations` gets the whole operations module and a callback that builds an entry
 * for each export from the studio's world: the arguments, the request line they must give and,
 * where listed, the body or a part of the reply. The codec test at the end needs no world and
 * calls `is` directly.
 */
import { expect, test } from 'vitest'

import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { JiraAssigneeCodec } from './records.ts'

checkOperations('project-boards', operations, ({ world }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  const platform = { namespace, platformId: 'atlassian' }
  // Paths below a project need the namespace, the platform and the project, while the project
  // list, the labels and the token cache need only the first two.
  const of = { ...platform, projectId: '10001' }
  const PLATFORM = `/profiling/namespaces/${namespace}/thirdpartyplatforms/atlassian`
  const PROJECT = `${PLATFORM}/projects/10001`
  // The board as it is sent: the argument `projectId` must arrive as `third_party_project_id`, and
  // so on.
  const board = {
    name: 'Comet',
    description: '',
    third_party_project_id: '10001',
    third_party_project_name: 'Game bugs',
    third_party_platform_name: 'atlassian',
  }
  // The assignee list has two cases: the space in 'ada b' must become "+", and without a query the
  // path must end without "?".
  return {
    fetchProjectList: {
      with: platform,
      asks: `GET ${PLATFORM}/projects`,
      reply: [{ key: 'GAME' }, { key: 'TOOL' }],
    },
    fetchJiraStatusList: {
      with: of,
      asks: `GET ${PROJECT}/transitions`,
      reply: [{ name: 'To do' }, { name: 'In progress' }, { name: 'Done' }],
    },
    fetchJiraPriorityList: {
      with: of,
      asks: `GET ${PROJECT}/priorities`,
      reply: [{ name: 'High' }, { name: 'Medium' }, { name: 'Low' }],
    },
    fetchJiraAssigneeList: [
      {
        with: { ...of, query: 'ada b' },
        asks: `GET ${PROJECT}/assignees?query=ada+b`,
        reply: [{ displayName: 'Ada Brandt' }],
      },
      { with: of, asks: `GET ${PROJECT}/assignees`, reply: [{}] },
    ],
    fetchJiraLabelList: { with: platform, asks: `GET ${PLATFORM}/labels`, reply: { startAt: 0, total: 3 } },
    fetchJiraFixVersionsList: { with: of, asks: `GET ${PROJECT}/fix-versions`, reply: [{ name: '1.0' }] },
    fetchJiraIssueLinkTypesList: {
      with: of,
      asks: `GET ${PROJECT}/issue-link-types`,
      reply: [{ name: 'Blocks' }, { name: 'Duplicate' }],
    },
    updateJiraBoard: {
      with: {
        namespace,
        gameId: comet.id,
        name: 'Comet',
        description: '',
        projectId: '10001',
        projectName: 'Game bugs',
        platformName: 'atlassian',
      },
      asks: `PUT /profiling/namespaces/${namespace}/games/${comet.id}`,
      body: board,
      // The same object is compared with the stored game, so a correct body that isn't saved fails
      // too.
      after: () => expect(comet.row).toMatchObject(board),
    },
    invalidateThirdpartyProfilingTokenCache: {
      with: platform,
      asks: `DELETE /profiling/namespace/${namespace}/thirdpartyplatforms/atlassian/caches`,
    },
  }
})

test('an assignee needs an avatar in every size', () => {
  const texts = ['accountId', 'accountType', 'name', 'emailAddress', 'displayName']
  // Empty strings satisfy `text`, so only `avatarUrls` can decide the two results.
  const assignee = Object.fromEntries(texts.map((name) => [name, '']))
  const avatarUrls = { '48x48': '', '24x24': '', '16x16': '', '32x32': '' }
  expect(JiraAssigneeCodec.is({ ...assignee, avatarUrls })).toBe(true)
  expect(JiraAssigneeCodec.is({ ...assignee, avatarUrls: { '48x48': '' } })).toBe(false)
})

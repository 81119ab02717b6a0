/** Data of the studio's issue tracker that the profiling service passes on. */
import { contains } from '../http/filters.ts'
import { existing, defineService } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { trackerOf } from '../world/tracker.ts'

/**
 * The handlers never read platformId; whatever the path names, they answer from the one tracker of
 * the world.
 */
const tracker = '/profiling/namespaces/{namespace}/thirdpartyplatforms/{platformId}'
const project = `${tracker}/projects/{projectId}`

type ProjectCall = Call<'projectId'>

export const projectBoards = defineService('project-boards', {
  [`GET ${tracker}/projects`]: ({ world }) => trackerOf(world).projects,
  [`GET ${tracker}/labels`]: ({ world }) => {
    const { labels } = trackerOf(world)
    // Everything fits on one page, so it starts at 0 and the total is the number of values sent.
    return { startAt: 0, total: labels.length, values: labels }
  },
  // The project is only checked to exist. Statuses, priorities, versions and link types belong to
  // the tracker, so all its projects give the same answer.
  [`GET ${project}/transitions`]: (call) => inProject(call).statuses,
  [`GET ${project}/priorities`]: (call) => inProject(call).priorities,
  [`GET ${project}/fix-versions`]: (call) => inProject(call).fixVersions,
  [`GET ${project}/issue-link-types`]: (call) => inProject(call).linkTypes,
  [`GET ${project}/assignees`]: (call) => {
    // Called just for its refusal of unknown projects; the result is not needed.
    inProject(call)
    // Any member of the world can be an assignee, whatever the project. The member's userId serves
    // as the account id.
    const found = call.world.members.filter(({ displayName }) => contains(displayName, call.query['query']))
    return found.map(({ userId, displayName, emailAddress }) => ({
      accountId: userId,
      accountType: 'atlassian',
      name: displayName,
      emailAddress,
      displayName,
      avatarUrls: { '48x48': '', '24x24': '', '16x16': '', '32x32': '' },
    }))
  },
  'DELETE /profiling/namespace/{namespace}/thirdpartyplatforms/{platformId}/caches': () => undefined,
})

/**
 * Returns the whole tracker and not the project that was found.
 */
function inProject({ world, path }: ProjectCall) {
  const known = trackerOf(world)
  existing(
    // Requests for assignees contain the project's key instead of its id.
    known.projects.find(({ id, key }) => id === path.projectId || key === path.projectId),
    'project',
  )
  return known
}

/** The choices that the studio's issue tracker offers for a new issue. */
import { fetchGameById } from '../../../../shared/api/games/operations.ts'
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
import type { Board } from '../../../../shared/api/project-boards/operations.ts'
import { isLeft, right } from '../../../../shared/core/result.ts'
import { fetchState, mutation, once, retried } from '../../../foundation/backend/backend.ts'
import type { OfGame } from '../../../foundation/backend/backend.ts'
import { freshErrors } from './screen-errors.ts'

/** The tracker's projects, and the one that the game is currently linked to (`board`). */
export const useProjectList = fetchState(async ({ platformId, ...game }: OfGame & { platformId: string }) => {
  const projects = await retried(fetchProjectList)({ ...game, platformId })
  if (isLeft(projects)) return projects
  const current = await retried(fetchGameById)(game)
  if (isLeft(current)) return current
  const boardId = current.right.third_party_project_id
  return right({ projects: projects.right, board: projects.right.find(({ id }) => id === boardId) ?? null })
}, freshErrors)
export const useJiraStatusList = fetchState(retried(fetchJiraStatusList), freshErrors)
export const useJiraPriorityList = fetchState(retried(fetchJiraPriorityList), freshErrors)
export const useJiraAssigneeList = fetchState(retried(fetchJiraAssigneeList), freshErrors)
export const useJiraLabelList = fetchState(retried(fetchJiraLabelList), freshErrors)
export const useJiraFixVersionsList = fetchState(retried(fetchJiraFixVersionsList), freshErrors)
export const useJiraIssueLinkTypesList = fetchState(retried(fetchJiraIssueLinkTypesList), freshErrors)

/**
 * Links a game to a project of the tracker. The request has to include the game's name and description, so these are
 * loaded first.
 */
export async function storeBoard(board: OfGame & Omit<Board, 'name' | 'description'>) {
  const { apiAsyncParam, namespace, gameId } = board
  const game = await once(fetchGameById)({ apiAsyncParam, namespace, gameId })
  if (isLeft(game)) return game
  const { name, description } = game.right
  return once(updateJiraBoard)({ ...board, name, description })
}
export const useUpdateJiraBoard = mutation(storeBoard, freshErrors)

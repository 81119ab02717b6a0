import {
  deleteThirdPartyGameConfig,
  fetchGameById,
  fetchGamesList,
  updateThirdPartyGameConfig,
} from '../../../../shared/api/games/operations.ts'
import { actIfStill, fetchState, mutation, once, retried } from '../../../foundation/backend/backend.ts'
import type { BackendCall, OfGame } from '../../../foundation/backend/backend.ts'
import { editGame } from '../calls/games.ts'
import { freshErrors, screenErrors } from './screen-errors.ts'

export const useGame = fetchState(retried(fetchGameById), screenErrors)
export const useGameList = fetchState(retried(fetchGamesList), freshErrors)
export const useUpdateGame = mutation(editGame, screenErrors)

interface SeenProject {
  /** The id of the linked project in the issue tracker that the member has seen. */
  projectBefore: string
}

/**
 * Sends the change only if the game is still linked to the project that the member has seen. The feedback service
 * can't be asked for its own link, so this checks the link of the game.
 */
const whileProjectIsSeen =
  <Argument extends OfGame>(change: BackendCall<Argument, unknown>) =>
  ({ projectBefore, ...rest }: Argument & SeenProject) => {
    const argument = rest as unknown as Argument
    const { apiAsyncParam, namespace, gameId } = argument
    return actIfStill({
      read: () => once(fetchGameById)({ apiAsyncParam, namespace, gameId }),
      isStill: ({ third_party_project_id: id }) => id === projectBefore,
      act: () => change(argument),
    })
  }

const updateProject = once(updateThirdPartyGameConfig)
export const useUpdateThirdPartyGameConfig = mutation(
  whileProjectIsSeen<Parameters<typeof updateProject>[0] & OfGame>(updateProject),
  screenErrors,
)
export const useDeleteThirdPartyGameConfig = mutation(
  whileProjectIsSeen<OfGame>(once(deleteThirdPartyGameConfig)),
  screenErrors,
)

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
  /** The id of the game's project in the issue tracker, as the member has seen it. */
  projectBefore: string
}

/** The feedback service keeps its own link to the game's project, and does not tell it. So this looks at the game. */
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

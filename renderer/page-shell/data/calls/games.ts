import {
  deleteGame,
  fetchGameById,
  fetchGamesList,
  updateGame,
} from '../../../../shared/api/games/operations.ts'
import type { Game } from '../../../../shared/api/games/records.ts'
import { deleteIfStill, editNow, once, retried } from '../../../foundation/backend/backend.ts'
import type { Edited, OfGame, Repairable } from '../../../foundation/backend/backend.ts'

export const fetchGameByIdWithRetry = retried(fetchGameById)
export const fetchGameListWithRetry = retried(fetchGamesList)

type GameFields = Partial<
  Pick<Game, 'name' | 'description' | 'third_party_project_id' | 'third_party_platform_name'>
>

/** The backend requires all four fields with every change. */
export const editGame = ({ begun, wanted, onRepaired, ...game }: OfGame & Edited<GameFields> & Repairable) =>
  editNow<Game, GameFields, unknown>({
    read: () => once(fetchGameById)(game),
    begun,
    wanted,
    kept: { ...game, record: `game ${game.gameId}`, onRepaired },
    write: ({ name, description, third_party_project_id, third_party_platform_name }) =>
      once(updateGame)({
        ...game,
        name,
        description,
        projectId: third_party_project_id,
        platformName: third_party_platform_name,
      }),
  })

/** `name` is the name in the question that the member has confirmed. */
export const deleteSeenGame = ({ name, ...game }: OfGame & { name: string }) =>
  deleteIfStill({
    read: () => once(fetchGameById)(game),
    isStill: (now) => now.name === name,
    act: () => once(deleteGame)(game),
  })

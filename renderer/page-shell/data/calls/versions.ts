import {
  deleteGameVersion,
  fetchChangelists,
  fetchGameVersion,
  fetchGameVersions,
  renameGameVersion,
  updateGameVersion,
} from '../../../../shared/api/versions/operations.ts'
import type { GameVersion } from '../../../../shared/api/versions/records.ts'
import { deleteIfStill, editNow, once, retried } from '../../../foundation/backend/backend.ts'
import type { Edited, OfGame, OfNamespace } from '../../../foundation/backend/backend.ts'
import { inBulk, nullAt } from './in-bulk.ts'

export const fetchGameVersionsWithRetry = retried(fetchGameVersions)
export const fetchGameVersionWithRetry = retried(fetchGameVersion)
export const fetchVersionByGameVersionId = fetchGameVersionWithRetry
export const fetchChangelistWithRetry = retried(fetchChangelists)

interface VersionsOfGame extends OfGame {
  gameVersionids: readonly string[]
}

export const fetchGameVersionsBulkByIds = ({ gameVersionids, ...game }: VersionsOfGame) =>
  inBulk(gameVersionids, async (gameVersionId) =>
    nullAt(await fetchGameVersionWithRetry({ ...game, gameVersionId }), 404),
  )

type VersionNames = Partial<Pick<GameVersion, 'version_string' | 'selected_profile_name'>>

export interface VersionEdit extends OfGame, Edited<VersionNames> {
  gameVersionId: string
}

/** The backend requires both names with every change. */
const editNames =
  (send: ReturnType<typeof once<Parameters<typeof renameGameVersion>[0], unknown>>) =>
  ({ begun, wanted, ...version }: VersionEdit) =>
    editNow<GameVersion, VersionNames, unknown>({
      read: () => once(fetchGameVersion)(version),
      begun,
      wanted,
      write: ({ version_string, selected_profile_name }) =>
        send({ ...version, gameVersionData: { version_string, selected_profile_name } }),
    })

export const renameVersion = editNames(once(renameGameVersion))
export const updateGameVersionWithRetry = editNames(once(updateGameVersion))

export interface SeenVersion extends OfNamespace {
  version: GameVersion
}

/** Doesn't delete the version if it has got new builds since the member saw their number. */
export function deleteSeenVersion({ version, ...caller }: SeenVersion) {
  const one = { ...caller, gameId: version.game_id, gameVersionId: version.id }
  return deleteIfStill({
    read: () => once(fetchGameVersion)(one),
    isStill: ({ version_string, total_builds }) =>
      version_string === version.version_string && total_builds === version.total_builds,
    act: () => once(deleteGameVersion)(one),
  })
}

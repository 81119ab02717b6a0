import {
  fetchChangelists,
  fetchGameVersion,
  fetchGameVersions,
  updateGameVersion,
} from '../../../../shared/api/versions/operations.ts'
import { once, retried } from '../../../foundation/backend/backend.ts'
import type { Caller } from '../../../foundation/backend/backend.ts'
import { inBulk, nullAt } from './in-bulk.ts'

export const fetchGameVersionsWithRetry = retried(fetchGameVersions)
export const fetchGameVersionWithRetry = retried(fetchGameVersion)
export const fetchVersionByGameVersionId = fetchGameVersionWithRetry
export const fetchChangelistWithRetry = retried(fetchChangelists)
export const updateGameVersionWithRetry = once(updateGameVersion)

interface VersionsOfGame extends Caller {
  namespace: string
  gameId: string
  gameVersionids: readonly string[]
}

export const fetchGameVersionsBulkByIds = ({ gameVersionids, ...game }: VersionsOfGame) =>
  inBulk(gameVersionids, async (gameVersionId) =>
    nullAt(await fetchGameVersionWithRetry({ ...game, gameVersionId }), 404),
  )

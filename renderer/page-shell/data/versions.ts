import { fetchGameVersion, fetchGameVersions } from '../../../shared/api/versions/operations.ts'
import { fetchState, mutation, retried } from '../../foundation/backend/backend.ts'
import { deleteSeenVersion } from './calls/versions.ts'
import { growingPage } from './growing-page.ts'

export const useVersion = fetchState(retried(fetchGameVersion))
export const useVersionList = fetchState(retried(fetchGameVersions))
export const useGrowingVersionList = growingPage(retried(fetchGameVersions), ({ id }) => id)
export const useDeleteVersion = mutation(deleteSeenVersion)

import { fetchPlatform, fetchPlatformList } from '../../../shared/api/builds/operations.ts'
import { fetchState, retried } from '../../foundation/backend/backend.ts'

export const usePlatform = fetchState(retried(fetchPlatform), { keepsError: true })
export const usePlatformList = fetchState(retried(fetchPlatformList), { keepsError: true })

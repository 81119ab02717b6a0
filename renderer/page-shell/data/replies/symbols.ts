/*
 * Gives screens the download addresses of symbols on request, with retries, and drops an old error
 * when the next request begins.
 */
import {
  fetchSymbolBreakpadDownloadUrl,
  fetchSymbolDownloadUrl,
} from '../../../../shared/api/symbols/operations.ts'
import { fetchState, retried } from '../../../foundation/backend/backend.ts'
import { freshErrors } from './screen-errors.ts'

export const useSymbolDownloadUrl = fetchState(retried(fetchSymbolDownloadUrl), freshErrors)
export const useSymbolBreakpadDownloadUrl = fetchState(retried(fetchSymbolBreakpadDownloadUrl), freshErrors)

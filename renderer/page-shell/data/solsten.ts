/** What an outside service knows of a game's players. */
import {
  fetchSolstenCompany,
  fetchSolstenGame,
  fetchSolstenGenres,
  fetchSolstenProfile,
} from '../../../shared/api/solsten/operations.ts'
import { mapRight } from '../../../shared/core/result.ts'
import { fetchState, once } from '../../foundation/backend/backend.ts'
import type { Caller, FetchState, HookError, OfGame, OfNamespace } from '../../foundation/backend/backend.ts'

interface Response<T> {
  data: T | null
  error: HookError | null
}

/** An answer may hold nothing, and is an answer all the same. */
const notYet = 'not yet'

const withResponseData =
  <Params, T>(useRead: (given?: Partial<Caller>) => FetchState<Params, T, typeof notYet>) =>
  (given?: Partial<Caller>) => {
    const read = useRead(given)
    const { error } = read
    const data = read.data === notYet ? null : read.data
    const responseData: Response<T> | null = read.data === notYet && !error ? null : { data, error }
    return { ...read, data, responseData }
  }

export const useSolstenProfile = withResponseData(fetchState(once(fetchSolstenProfile), { start: notYet }))

export const useSolstenGame = withResponseData(
  fetchState(async (game: OfGame) => mapRight(await once(fetchSolstenGame)(game), ({ data }) => data.game), {
    start: notYet,
  }),
)

export const useSolstenGenreById = withResponseData(
  fetchState(
    async ({ genreId, ...namespace }: OfNamespace & { genreId: string }) =>
      mapRight(
        await once(fetchSolstenGenres)(namespace),
        ({ data }) => data.genres.find(({ uid }) => uid === genreId) ?? null,
      ),
    { start: notYet },
  ),
)

export const useSolstenDashboardById = withResponseData(
  fetchState(
    async ({ dashboardId, ...namespace }: OfNamespace & { dashboardId: string }) =>
      mapRight(
        await once(fetchSolstenCompany)(namespace),
        ({ data }) => data.dashboards.find(({ id }) => id === dashboardId) ?? null,
      ),
    { start: notYet },
  ),
)

const useCompany = withResponseData(
  fetchState(
    async (namespace: OfNamespace) =>
      mapRight(await once(fetchSolstenCompany)(namespace), ({ data }) => data.company),
    { start: notYet },
  ),
)

/** Whether the studio is connected: its data holds the company, or why there is none. */
export function useSolstenCompany(given?: Partial<Caller>) {
  const { responseData, ...read } = useCompany(given)
  return { ...read, data: responseData }
}

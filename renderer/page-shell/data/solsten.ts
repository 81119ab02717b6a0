/** What an outside service knows about a game's players. */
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

/** The initial value while there is no reply. It can't be null, because null is a possible reply. */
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

/**
 * Whether the studio is connected to the service. `data` contains the company, or the error that explains why there is
 * none.
 */
export function useSolstenCompany(given?: Partial<Caller>) {
  const { responseData, ...read } = useCompany(given)
  return { ...read, data: responseData }
}

import { useMemo } from 'react'

import { fetchSolstenProfile } from '../../../shared/api/solsten/operations.ts'
import type { SolstenProfile } from '../../../shared/api/solsten/records.ts'
import { isLeft, right } from '../../../shared/core/result.ts'
import { inPortions } from '../../channels/sharing/sharing.ts'
import { cachedQuery, once, useAnswer } from '../../foundation/backend/backend.ts'
import type { OfGame } from '../../foundation/backend/backend.ts'
import { useMember } from '../../foundation/state/state.ts'
import {
  useSolstenCompany,
  useSolstenDashboardById,
  useSolstenGame,
  useSolstenGenreById,
} from '../../page-shell/data/solsten.ts'
import { useHomeFeatureFlags } from '../../page-shell/data/tenant.ts'

interface Question extends OfGame {
  loggedInUserId: string
  userIds: readonly string[]
}

/** Players whose profile cannot be read count as players without a persona. */
async function fetchProfiles({ userIds, ...question }: Question) {
  const portions = inPortions(userIds).map((ids) =>
    once(fetchSolstenProfile)({ ...question, userId: ids.join(',') }),
  )
  const replies = await Promise.all(portions)
  return right(replies.flatMap((reply) => (isLeft(reply) ? [] : reply.right.data.profiles)))
}

const useProfiles = cachedQuery('solstenProfiles', fetchProfiles)

/** Whether the studio is connected to Solsten, and which audience it has chosen for the game. */
export function useSolsten(gameId: string) {
  const { namespace } = useMember()
  const isOn = useHomeFeatureFlags().studio['solsten'] === true
  const company = useAnswer(useSolstenCompany(), isOn ? { namespace } : null)
  const game = useAnswer(useSolstenGame(), isOn ? { namespace, gameId } : null)
  const { genre_id: genreId, dashboard_id: dashboardId } = game.data ?? {}
  const genre = useAnswer(useSolstenGenreById(), genreId && { namespace, genreId })
  const dashboard = useAnswer(useSolstenDashboardById(), dashboardId && { namespace, dashboardId })
  return {
    isOn,
    isCompanyKnown: company.data !== null,
    isConnected: Boolean(company.data?.data),
    hasGame: game.data !== null,
    /** A genre is only used if there is also a dashboard, and then replaces it. */
    genre: dashboardId ? genre.data : null,
    dashboard: genreId ? null : dashboard.data,
    isFetchingAudience: [company, game, genre, dashboard].some(({ isFetching }) => isFetching),
  }
}
export type Solsten = ReturnType<typeof useSolsten>

const nobody: readonly SolstenProfile[] = []

/** Reads the profiles of these players. Pass undefined while the list of players is still loading. */
export function usePersonas(gameId: string, players: readonly string[] | undefined) {
  const { namespace, user } = useMember()
  const solsten = useSolsten(gameId)
  const userIds = useMemo(() => [...new Set(players)], [players])
  const profiles = useProfiles({
    namespace,
    gameId,
    loggedInUserId: user.userId,
    userIds,
    enabled: solsten.isConnected && userIds.length > 0,
  })
  const list = profiles.data ?? nobody
  const byPlayer = useMemo(() => new Map(list.map((profile) => [profile.external_id, profile])), [list])
  return {
    solsten,
    profiles: list,
    profileOf: (userId: string) => byPlayer.get(userId) ?? null,
    isLoading: profiles.isLoading || (solsten.isOn && !solsten.isCompanyKnown),
    isFetching: profiles.isFetching,
  }
}
export type Personas = ReturnType<typeof usePersonas>

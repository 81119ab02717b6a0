import { Outlet, useParams } from 'react-router'

import { useMember } from '../../foundation/state/state.ts'
import { FeatureFlagWrapper } from '../../widgets/screen/screen.ts'
import { useGameConfig } from '../data/games.ts'
import { useHomeFeatureFlags } from '../data/tenant.ts'

/** Hitch reports must be enabled both for the member and for the game. */
export function useHitchReports(gameId: string) {
  const { namespace } = useMember()
  const { own, isFetching } = useHomeFeatureFlags()
  const hasFlag = own.kelvo_hitch_reporter === true
  const { data, isPending, isPlaceholderData } = useGameConfig({ namespace, gameId, enabled: hasFlag })
  return {
    isEnabled: hasFlag && data?.enable_hitch_reporter === true,
    // False while known values are only refreshed, so that an open page stays.
    isLoading: hasFlag ? isPending || isPlaceholderData : isFetching,
  }
}

/** Wraps the routes of hitches and sessions: `{ Component: OnlyWithHitchReports, children: […] }`. */
export function OnlyWithHitchReports() {
  const { gameId = '' } = useParams()
  const { isEnabled, isLoading } = useHitchReports(gameId)
  return (
    <FeatureFlagWrapper isLoadingFeatureFlag={isLoading} isEnabled={isEnabled} redirectTo="/">
      <Outlet />
    </FeatureFlagWrapper>
  )
}

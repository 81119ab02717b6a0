import { Outlet, useParams } from 'react-router'

import { useMember } from '../../foundation/state/state.ts'
import { FeatureFlagWrapper } from '../../widgets/screen/screen.ts'
import { useGameConfig } from '../data/games.ts'
import { useHomeFeatureFlags } from '../data/tenant.ts'

/** Both the member and the game have to take part in the reports of hitches. */
export function useHitchReports(gameId: string) {
  const { namespace } = useMember()
  const { own, isFetching } = useHomeFeatureFlags()
  const hasFlag = own.kelvo_hitch_reporter === true
  const { data, isPending, isPlaceholderData } = useGameConfig({ namespace, gameId, enabled: hasFlag })
  return {
    isEnabled: hasFlag && data?.enable_hitch_reporter === true,
    // What is only read again must not take an open page away.
    isLoading: hasFlag ? isPending || isPlaceholderData : isFetching,
  }
}

/** Stands round the routes of hitches and sessions: `{ Component: OnlyWithHitchReports, children: […] }`. */
export function OnlyWithHitchReports() {
  const { gameId = '' } = useParams()
  const { isEnabled, isLoading } = useHitchReports(gameId)
  return (
    <FeatureFlagWrapper isLoadingFeatureFlag={isLoading} isEnabled={isEnabled} redirectTo="/">
      <Outlet />
    </FeatureFlagWrapper>
  )
}

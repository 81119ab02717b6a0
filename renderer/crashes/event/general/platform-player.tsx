import type { PlaySession } from '../../../../shared/api/play-sessions/records.ts'
import { isWebPage } from '../../../../shared/request/backend-error.ts'
import type { ExtendedFetchErrors } from '../../../../shared/request/failures.ts'
import { cutLongText } from '../../../foundation/helpers/helpers.ts'
import { usePlatformPlayer } from '../../../page-shell/data/replies/events.ts'
import type { EventNames } from '../../../page-shell/data/replies/events.ts'
import { t } from '../../../texts/texts.ts'
import { getCommonErrorTitle, Property } from '../../../widgets/screen/screen.ts'
import { useSource } from '../tab-state.tsx'
import type { Source } from '../tab-state.tsx'

interface PlatformPlayerProps {
  asked: EventNames
  session: Source<PlaySession> | null
}

/** The player's account on the game's own platform. Its id comes from the play session. */
export function PlatformPlayer({ asked: { namespace, gameId }, session }: PlatformPlayerProps) {
  const userId = session?.data?.external_user_id
  const player = useSource(usePlatformPlayer(), userId ? { namespace, gameId, userId } : null)
  const error = session?.error ?? player.error
  const isKnown = !session || (session.data && (!userId || player.data))
  const show = (value: string | undefined) => {
    if (error) return describeError(error)
    return isKnown ? value && cutLongText(value) : 'Loading...'
  }
  return (
    <>
      <Property name={t('generalTab.label.externalUserId')}>{show(userId) || undefined}</Property>
      <Property name={t('generalTab.label.externalUserName')}>
        {show(player.data?.displayName) || undefined}
      </Property>
    </>
  )
}

function describeError(error: ExtendedFetchErrors): string {
  const title = getCommonErrorTitle(error)
  const { sign, data } = error.load
  const isDescribed = sign === 'FetchErrorWithResponse' && !isWebPage(data.detail ?? '')
  return isDescribed ? cutLongText(`${title}: ${data.detail}`) : title
}

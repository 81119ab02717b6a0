import { useEffect } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { blankCardLogger } from '../../foundation/logging/page-logger.ts'

interface LoadingInputs {
  channel: ChannelDetail | null
  isLoadingChannelById: boolean
  isRefreshingChannelById: boolean
  isLoadingAllSubscribedChannel: boolean
}

/** Logs what the page is waiting for, so that support can explain a page that stays empty. */
export function usePageLoadingLog({ channel, ...inputs }: LoadingInputs): void {
  const { isLoadingChannelById, isRefreshingChannelById, isLoadingAllSubscribedChannel } = inputs
  const channelExist = channel !== null
  const page = channel?.type === 'playtest' ? 'PlaytestPage' : 'DistributionPage'
  useEffect(
    () =>
      blankCardLogger({
        scope: `[${page}] / page loading`,
        type: 'debug',
        message: {
          isLoadingChannelById,
          channelExist,
          isRefreshingChannelById,
          isLoadingAllSubscribedChannel,
        },
      }),
    [page, channelExist, isLoadingChannelById, isRefreshingChannelById, isLoadingAllSubscribedChannel],
  )
}

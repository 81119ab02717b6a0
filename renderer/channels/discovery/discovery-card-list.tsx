import { useMemo } from 'react'

import type { Channel } from '../../../shared/api/channels/records.ts'
import { useReadOn } from '../../foundation/backend/backend.ts'
import type { GameKey } from '../../foundation/backend/backend.ts'
import { isPowerUser } from '../../foundation/roles/roles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useDiscoverChannelPages } from '../../page-shell/data/discovery.ts'
import {
  useCreateChannelModal,
  useJoinedChannelToggle,
} from '../../page-shell/shared-state/channel-choices.ts'
import { t } from '../../texts/texts.ts'
import { Button, EmptyState, FailedState, LoadingState } from '../../widgets/screen/screen.ts'
import { ChannelGrid } from './channel-grid.tsx'
import { useJoinedChannels } from './use-joined-channels.ts'

interface DiscoveryCardListProps extends GameKey {
  /** True with a filter or a search. */
  isNarrowed: boolean
}

/** The channels that match the filters, or a message if there are none. */
export function DiscoveryCardList({ isNarrowed, ...game }: DiscoveryCardListProps) {
  const list = useDiscoverChannelPages(game)
  const { joined, isLoading: isLoadingJoined } = useJoinedChannels()
  const { isShowJoinedChannel } = useJoinedChannelToggle()
  const { rows, error, isFetching, fetchNext } = list
  const shown = useMemo(
    () => archivedLast(isShowJoinedChannel ? rows : rows.filter(({ id }) => !joined.has(id))),
    [rows, joined, isShowJoinedChannel],
  )

  // If all loaded channels are hidden because the member has subscribed to them, loads further pages.
  const isLookingFurther = useReadOn(list, shown.length === 0)

  const isLoading = (isFetching && rows.length === 0) || isLoadingJoined
  if (error && shown.length === 0) {
    const label = t('AppComponent.discovery.discoverChannels')
    return <FailedState error={error.error} label={label} onRefresh={fetchNext} />
  }
  if (isLoading || isLookingFurther) return <LoadingState />
  if (rows.length === 0) {
    return isNarrowed ? <EmptyState title={t('AppComponent.noResultsFound')} /> : <NoChannels />
  }
  if (shown.length === 0) return <EmptyState title={t('AppComponent.discovery.noChannelIsLeft')} />
  return <ChannelGrid channels={shown} joined={joined} list={list} />
}

const archivedLast = (channels: readonly Channel[]): Channel[] =>
  channels.toSorted((one, other) => Number(one.archived) - Number(other.archived))

function NoChannels() {
  const { roles } = useMember().user
  const [, setIsCreateChannelModalOpen] = useCreateChannelModal()
  const mayCreate = isPowerUser(roles)
  return (
    <EmptyState
      title={t('AppComponent.discovery.noChannels')}
      message={
        mayCreate
          ? t('AppComponent.discovery.createYourFirstDistributionChannel')
          : t('AppComponent.discovery.noChannelWithoutPermission')
      }
      action={
        mayCreate && (
          <Button onClick={() => setIsCreateChannelModalOpen(true)}>
            {t('AppComponent.discovery.createNewChannel')}
          </Button>
        )
      }
    />
  )
}

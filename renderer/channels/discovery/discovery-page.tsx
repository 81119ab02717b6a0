import { useMember } from '../../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { useSelectedGame } from '../../page-shell/game-choice/game-choice.ts'
import { useJoinedChannelToggle } from '../../page-shell/shared-state/channel-choices.ts'
import { t } from '../../texts/texts.ts'
import { FilterBar, PageBody, SearchBar, Switch } from '../../widgets/screen/screen.ts'
import { ChannelInvitation } from './channel-invitation.tsx'
import { DiscoveryCardList } from './discovery-card-list.tsx'
import styles from './discovery.module.css'
import { DiscoveryChannelFilter, DiscoverySortFilter, DiscoveryStatusFilter } from './filter-menus.tsx'
import { isDiscoveryNarrowed } from './filters.ts'
import { useDiscoveryFilters } from './use-discovery-filters.ts'

/** Lists every channel of the open game to which the member can subscribe. */
export function DiscoveryPage() {
  const { namespace } = useMember()
  const { game } = useSelectedGame()
  const { filters, change, isReady } = useDiscoveryFilters()
  if (!game || !isReady) return null
  const menu = { filters, onChange: change }
  const openGame = { namespace, gameId: game.id }
  return (
    <PageBody name={t('AppComponent.discovery.discoverChannels')}>
      <div className={styles.filters}>
        <FilterBar
          right={
            <SearchBar
              placeholder={t('common.search')}
              clickData={CLICK_DATA_EVENTS.CHANNELS_DISCOVER_SEARCH}
              value={filters.search}
              onSubmit={(search) => change((latest) => ({ ...latest, search }))}
            />
          }
        >
          <DiscoveryChannelFilter {...menu} />
          <DiscoverySortFilter {...menu} />
          <DiscoveryStatusFilter {...menu} />
        </FilterBar>
        <SubscribedSwitch />
      </div>
      <DiscoveryCardList key={game.id} {...openGame} isNarrowed={isDiscoveryNarrowed(filters)} />
      <ChannelInvitation {...openGame} />
    </PageBody>
  )
}

function SubscribedSwitch() {
  const { isShowJoinedChannel, onChangeIsShowJoinedChannel } = useJoinedChannelToggle()
  return (
    <Switch
      className={styles.showSubscribed}
      label={t('AppComponent.discovery.showSubscribedChannels')}
      clickData={CLICK_DATA_EVENTS.CHANNELS_DISCOVER_SHOW_SUBSCRIBED_CHANNELS_TOGGLE}
      checked={isShowJoinedChannel}
      onChange={onChangeIsShowJoinedChannel}
    />
  )
}

import { useParams } from 'react-router'

import { useMember } from '../../foundation/state/state.ts'
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import { useAccessChannels } from '../../page-shell/data/channels.ts'
import { t } from '../../texts/texts.ts'
import { FilterBar, InfoTooltipIcon, PageBody, PageTitle, SearchBar } from '../../widgets/screen/screen.ts'
import { isAccessNarrowed, toQuestion, useAccessFilter } from './access-filter.ts'
import { AccessChannelTypeFilter, AccessSortFilter } from './access-filters.tsx'
import { AccessTable } from './access-table.tsx'

/** Lists the private channels of a game, and lets administrators change who may see them. */
export function AccessPage() {
  const { gameId = '' } = useParams()
  const { namespace } = useMember()
  const filter = useAccessFilter()
  const channels = useAccessChannels({ namespace, gameId, ...toQuestion(filter) })
  return (
    <PageBody>
      <PageTitle
        title={
          <>
            {t('AppComponent.accessPage.title')}{' '}
            <InfoTooltipIcon tooltipId="access-page" size={16} content={t('AppComponent.accessPage.desc')} />
          </>
        }
      />
      <FilterBar
        right={
          <SearchBar
            value={filter.search}
            placeholder={t('AppComponent.access.searchChannel')}
            clickData={CLICK_DATA_EVENTS.ACCESS_SEARCH_CHANNEL_NAME_BOX}
            onSubmit={filter.setSearch}
          />
        }
      >
        <AccessChannelTypeFilter {...filter} />
        <AccessSortFilter {...filter} />
      </FilterBar>
      <AccessTable channels={channels} isNarrowed={isAccessNarrowed(filter)} />
    </PageBody>
  )
}

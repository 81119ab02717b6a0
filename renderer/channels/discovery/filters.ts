/** The filters of the Discover page, and how choosing one changes the others. */
import { CLICK_DATA_EVENTS } from '../../foundation/vocabulary/click-data.ts'
import type { DiscoveryFilters } from '../../page-shell/data/discovery.ts'
import { t } from '../../texts/texts.ts'
import type { Choice } from '../../widgets/screen/screen.ts'

export const channelFilterTypes: readonly Choice<string>[] = [
  { value: 'all', label: t('AppComponent.discovery.filter.channel.all') },
  { value: 'distribution', label: t('AppComponent.discovery.filter.channel.distribution') },
  {
    value: 'playtest',
    label: t('AppComponent.discovery.filter.channel.playtest'),
    clickData: CLICK_DATA_EVENTS.CHANNELS_DISCOVER_PLAYTEST_STATUS_FILTER,
  },
]

export const sortFilterTypes: readonly Choice<string>[] = [
  { value: 'created_at:desc', label: t('AppComponent.discovery.filter.sort.newest') },
  { value: 'name:asc', label: t('AppComponent.discovery.filter.sort.name') },
]

const ARCHIVED = 'archived'

export const statusFilterTypes: readonly Choice<string>[] = [
  { value: 'open', label: t('AppComponent.discovery.filter.status.open') },
  { value: 'upcoming', label: t('AppComponent.discovery.filter.status.upcoming') },
  { value: 'in_progress', label: t('AppComponent.discovery.filter.status.inProgress') },
  { value: 'completed', label: t('AppComponent.discovery.filter.status.completed') },
  { value: ARCHIVED, label: t('AppComponent.discovery.filter.status.archived') },
]

/** The defaults on a machine without stored filters. */
export const usualFilters = { type: 'all', sort: 'name:asc' }

/** True if an empty list may only mean that nothing matches. */
export const isDiscoveryNarrowed = ({ type, status, search }: DiscoveryFilters): boolean =>
  type !== usualFilters.type || status !== '' || search !== ''

export const splitStatus = (status: string): string[] => status.split(',').filter(Boolean)

/** Only playtests have a state, but channels of both types can be archived. */
export const isStatusOffered = (status: string, type: string): boolean =>
  type !== 'distribution' || status === ARCHIVED

export function chooseType(filters: DiscoveryFilters, type: string): DiscoveryFilters {
  const keepsStatus = type !== 'distribution' || filters.status === ARCHIVED
  return { ...filters, type, status: keepsStatus ? filters.status : '' }
}

/** "Archived" cannot be combined with another status. */
function toggled(chosen: readonly string[], status: string): string[] {
  if (chosen.includes(status)) return chosen.filter((other) => other !== status)
  if (status === ARCHIVED) return [ARCHIVED]
  return [...chosen.filter((other) => other !== ARCHIVED), status]
}

/** Any status except "archived" also sets the type to playtests. */
export function toggleDiscoveryStatus(filters: DiscoveryFilters, status: string): DiscoveryFilters {
  const next = toggled(splitStatus(filters.status), status)
  const isOfPlaytests = next.length > 0 && !next.includes(ARCHIVED)
  return { ...filters, type: isOfPlaytests ? 'playtest' : filters.type, status: next.join(',') }
}

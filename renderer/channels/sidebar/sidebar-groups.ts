/** Groups the member's channels for the sidebar. */
import type { Channel } from '../../../shared/api/channels/records.ts'
import { Enum } from '../../../shared/core/enum.ts'
import type { NameOf } from '../../../shared/core/enum.ts'
import { gameChannelPath } from '../../foundation/vocabulary/hub-routes.ts'
import { inSidebarOrder } from '../../page-shell/shared-state/subscribed-channels.ts'
import type { SubscribedChannels } from '../../page-shell/shared-state/subscribed-channels.ts'
import { t } from '../../texts/texts.ts'

export const SidebarGroup = Enum('distribution', 'playtest', 'archived')
export type SidebarGroup = NameOf<typeof SidebarGroup>

interface Section {
  heading?: string
  playtestState?: string
  /** The route of its channels. */
  path: string
  channels: Channel[]
}

export interface GroupContent {
  name: SidebarGroup
  title: string
  /** Counts all channels, also playtests in a state that this hub does not know, which no section lists. */
  count: number
  /** Without empty sections. */
  sections: Section[]
}

function listPlaytests(channels: readonly Channel[]): Section[] {
  const headings = {
    open: t('AppComponent.sidebar.playtest.open'),
    upcoming: t('AppComponent.sidebar.playtest.upcoming'),
    in_progress: t('AppComponent.sidebar.playtest.inProgress'),
    completed: t('AppComponent.sidebar.playtest.completed'),
  }
  return Object.entries(headings).map(([playtestState, heading]) => ({
    heading,
    playtestState,
    path: gameChannelPath.playtest,
    channels: channels.filter(({ playtest }) => playtest?.state === playtestState),
  }))
}

function listArchived(channels: readonly Channel[]): Section[] {
  const ofType = (type: string) => channels.filter((channel) => channel.type === type)
  return [
    {
      heading: t('AppComponent.sidebar.archive.distribution'),
      path: gameChannelPath.distributionArchived,
      channels: ofType('distribution'),
    },
    {
      heading: t('AppComponent.sidebar.archive.playtest'),
      path: gameChannelPath.playtestArchived,
      channels: ofType('playtest'),
    },
  ]
}

const filled = (sections: Section[]): Section[] =>
  sections
    .filter(({ channels }) => channels.length > 0)
    .map((section) => ({ ...section, channels: inSidebarOrder(section.channels) }))

export const groupChannels = ({ distribution, playtest, archived }: SubscribedChannels): GroupContent[] => [
  {
    name: 'distribution',
    title: 'DISTRIBUTION',
    count: distribution.length,
    sections: filled([{ path: gameChannelPath.distribution, channels: [...distribution] }]),
  },
  {
    name: 'playtest',
    title: 'PLAYTEST',
    count: playtest.length,
    sections: filled(listPlaytests(playtest)),
  },
  {
    name: 'archived',
    title: t('AppComponent.sidebar.archive.title'),
    count: archived.length,
    sections: filled(listArchived(archived)),
  },
]

import type { ReactNode } from 'react'

import { buildSettings } from '../../../shared/build-settings.ts'
import type { TourStepName } from '../../foundation/tour/tour.ts'
import { t } from '../../texts/texts.ts'
import { Badge, BadgeSize, Button } from '../../widgets/screen/screen.ts'

interface TourText {
  title: ReactNode
  /** One element for each paragraph. */
  details: readonly ReactNode[]
}

const { channelGuide } = buildSettings.links

export const listTourTexts = (): Record<TourStepName, TourText> => ({
  STUDIO_SIDEBAR: {
    title: 'Explore Your Studio Sidebar',
    details: [
      'Your studio’s web console is one click away: build health, accounts, settings, and the SDK and command-line downloads. Each menu opens its page in your browser.',
    ],
  },
  GAME_SWITCHER: {
    title: 'Game Switcher',
    details: ['A namespace can hold any number of games. Switch between them here.'],
  },
  MAIN_MENU: {
    title: 'Main Menu',
    details: [
      'Everything starts here: channels, channel access, versions, builds to download, and your devices for many platforms.',
    ],
  },
  DISCOVER: {
    title: 'Discover',
    details: [
      'Find the channels that others have made available to you.',
      channelGuide && (
        <Button buttonVariant="link" href={channelGuide} target="_blank">
          {t('AppComponent.onboarding.steps.channels.details.learnMore')}
        </Button>
      ),
    ],
  },
  SUBSCRIBED_CHANNELS: {
    title: 'Subscribed Channels',
    details: [
      'The channels you subscribe to, with their details and tracks.',
      'There are two kinds: Distribution and Playtests.',
    ],
  },
  TRACKS: {
    title: 'Tracks',
    details: [
      'A channel holds tracks. Each keeps the builds for one platform or configuration in order.',
      'Think of a branch in source control: a track has a head and a timeline.',
    ],
  },
  INDIVIDUAL_TRACK: {
    title: 'Individual Track',
    details: [
      'The card shows what state the track is in, downloads its latest build and leads to its history.',
    ],
  },
  ACCESS: {
    title: (
      <>
        Access
        <Badge size={BadgeSize.xs}>{t('AppComponent.onboarding.steps.access.adminOnly')}</Badge>
      </>
    ),
    details: ['Decide who can reach this game’s channels.'],
  },
  VERSION: {
    title: 'Version',
    details: ['Every build version registered for the game, with its history.'],
  },
  MY_BUILDS: {
    title: 'My Builds',
    details: ['The builds you uploaded or downloaded, how far the downloads are, and the storage they take.'],
  },
  DEVICES: {
    title: 'Devices',
    details: ['The devices registered for installing and testing, and the state each one is in.'],
  },
  HELP_MENU: {
    title: 'Revisit The Tour',
    details: ['You can take this tour again at any time from the Help & Support menu.'],
  },
})

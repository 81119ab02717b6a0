/*
 * Chooses the names under which clicks in a channel's header are recorded. There is one fixed
 * table for each pair of channel type and archived state, and the header looks up its controls in
 * the table it gets. The archived tables are copies of the base ones with a few names replaced.
 */
import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { CLICK_DATA_EVENTS as EVENTS } from '../../foundation/vocabulary/click-data.ts'

type HeaderControl =
  | 'createPlaytest'
  | 'quickPlaytest'
  | 'scheduledPlaytest'
  | 'unarchive'
  | 'delete'
  | 'settings'
  | 'share'
  | 'members'
  | 'refresh'
/**
 * `Record` requires a name for each control, so a new member of `HeaderControl` does not compile
 * until both base tables have it.
 */
type HeaderClickData = Record<HeaderControl, string>

const distribution: HeaderClickData = {
  createPlaytest: EVENTS.CHANNELS_DISTRIBUTION_CREATE_PLAYTEST_BUTTON,
  quickPlaytest: EVENTS.CHANNELS_DISTRIBUTION_CREATE_PLAYTEST_BUTTON_QUICK_PLAYTEST,
  scheduledPlaytest: EVENTS.CHANNELS_DISTRIBUTION_CREATE_PLAYTEST_BUTTON_SCHEDULED_PLAYTEST,
  unarchive: EVENTS.CHANNELS_DISTRIBUTION_ARCHIVED_UNARCHIVE_BUTTON,
  delete: EVENTS.CHANNELS_DISTRIBUTION_ARCHIVED_DELETE_BUTTON,
  settings: EVENTS.CHANNELS_DISTRIBUTION_CHANNEL_SETTINGS_BUTTON,
  share: EVENTS.CHANNELS_DISTRIBUTION_SHARE_CHANNEL_BUTTON,
  members: EVENTS.CHANNELS_DISTRIBUTION_CHANNEL_MEMBER_BUTTON,
  refresh: EVENTS.CHANNELS_DISTRIBUTION_REFRESH_BUTTON,
}

const playtest: HeaderClickData = {
  createPlaytest: '',
  quickPlaytest: '',
  scheduledPlaytest: '',
  unarchive: EVENTS.CHANNELS_PLAYTEST_ARCHIVED_UNARCHIVE_BUTTON,
  delete: EVENTS.CHANNELS_PLAYTEST_ARCHIVED_DELETE_BUTTON,
  settings: EVENTS.CHANNELS_PLAYTEST_CHANNEL_SETTINGS_BUTTON,
  share: EVENTS.CHANNELS_PLAYTEST_SHARE_CHANNEL_BUTTON,
  members: EVENTS.CHANNELS_PLAYTEST_CHANNEL_MEMBER_BUTTON,
  refresh: EVENTS.CHANNELS_PLAYTEST_REFRESH_BUTTON,
}

/**
 * The spread has to come first, because later keys win; after the replacements it would put the
 * ordinary names back.
 */
const archivedDistribution = {
  ...distribution,
  settings: EVENTS.CHANNELS_DISTRIBUTION_ARCHIVED_CHANNEL_SETTINGS_BUTTON,
  refresh: EVENTS.CHANNELS_DISTRIBUTION_ARCHIVED_REFRESH_BUTTON,
}

const archivedPlaytest = {
  ...playtest,
  settings: '',
  refresh: EVENTS.CHANNELS_PLAYTEST_ARCHIVED_REFRESH_BUTTON,
}

/** The names under which clicks on a channel's header are counted. */
export function clickDataOf({ type, archived }: Pick<ChannelDetail, 'type' | 'archived'>): HeaderClickData {
  // Any type other than "distribution" gets a playtest table, so a further channel type would be
  // counted as playtests until it has its own branch.
  if (type === 'distribution') return archived ? archivedDistribution : distribution
  return archived ? archivedPlaytest : playtest
}

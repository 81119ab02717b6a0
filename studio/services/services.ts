/** All services of the backend, in alphabetical order. */
import type { StudioService } from '../http/service.ts'
import { assistant } from './assistant.ts'
import { assistantVotes } from './assistant-votes.ts'
import { buildChannels } from './build-channels.ts'
import { buildInfo } from './build-info.ts'
import { buildStatuses } from './build-statuses.ts'
import { builds } from './builds.ts'
import { channelPlaytests } from './channel-playtests.ts'
import { channels } from './channels.ts'
import { config } from './config.ts'
import { contentDelivery } from './content-delivery.ts'
import { crashEvents } from './crash-events.ts'
import { crashIssues } from './crash-issues.ts'
import { crashNumbers } from './crash-numbers.ts'
import { devices } from './devices.ts'
import { diagnostics } from './diagnostics.ts'
import { feedback } from './feedback.ts'
import { files } from './files.ts'
import { gameSetups } from './game-setups.ts'
import { games } from './games.ts'
import { hitches } from './hitches.ts'
import { hubUpdates } from './hub-updates.ts'
import { invitations } from './invitations.ts'
import { linkedAccounts } from './linked-accounts.ts'
import { metadata } from './metadata.ts'
import { ownAccount } from './own-account.ts'
import { playSessions } from './play-sessions.ts'
import { playtests } from './playtests.ts'
import { projectBoards } from './project-boards.ts'
import { signIn } from './sign-in.ts'
import { smartBuilds } from './smart-builds.ts'
import { solsten } from './solsten.ts'
import { storage } from './storage.ts'
import { tenantManager } from './tenant-manager.ts'
import { tickets } from './tickets.ts'
import { tracks } from './tracks.ts'
import { uploads } from './uploads.ts'
import { userGroups } from './user-groups.ts'
import { users } from './users.ts'
import { vantor } from './vantor.ts'
import { versions } from './versions.ts'

export const services: readonly StudioService[] = [
  assistant,
  assistantVotes,
  buildChannels,
  buildInfo,
  buildStatuses,
  builds,
  channelPlaytests,
  channels,
  config,
  contentDelivery,
  crashEvents,
  crashIssues,
  crashNumbers,
  devices,
  diagnostics,
  feedback,
  files,
  gameSetups,
  games,
  hitches,
  hubUpdates,
  invitations,
  linkedAccounts,
  metadata,
  ownAccount,
  playSessions,
  playtests,
  projectBoards,
  signIn,
  smartBuilds,
  solsten,
  storage,
  tenantManager,
  tickets,
  tracks,
  uploads,
  userGroups,
  users,
  vantor,
  versions,
]

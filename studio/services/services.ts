/** Every service of the backend, one line each, in alphabetical order. */
import type { Service } from '../http/service.ts'
import { buildInfo } from './build-info.ts'
import { buildChannels } from './build-channels.ts'
import { buildStatuses } from './build-statuses.ts'
import { builds } from './builds.ts'
import { contentDelivery } from './content-delivery.ts'
import { hubUpdates } from './hub-updates.ts'
import { signIn } from './sign-in.ts'
import { smartBuilds } from './smart-builds.ts'
import { storage } from './storage.ts'
import { uploads } from './uploads.ts'

export const services: readonly Service[] = [
  buildInfo,
  buildChannels,
  buildStatuses,
  builds,
  contentDelivery,
  hubUpdates,
  signIn,
  smartBuilds,
  storage,
  uploads,
]

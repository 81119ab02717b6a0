/**
 * The studio that `npm start` opens. The game "Comet" is small and tidy, with one of each thing. "Harbor Lights" is
 * large, with a second page of everything. There are also games without builds, and other studios. Tests that need
 * only a few things should create them in a studio of their own.
 */
import type { NewGameSetup } from '../shared/api/game-setups/records.ts'
import type { Backend } from './http/backend.ts'
import { fillComet } from './sample/comet.ts'
import { fillHarbor } from './sample/harbor/harbor.ts'
import { announceRelease, excludeLuis, inviteAda } from './sample/notifications.ts'
import { fillDemoGame, fillOtherStudios } from './sample/other-studios.ts'
import { connectOutsideServices } from './sample/outside-services.ts'
import { fillCrowd, fillTeam } from './sample/people.ts'
import { fillTestRoom } from './sample/test-room.ts'
import { addGameSetup } from './services/game-setups.ts'
import { offerUpdatesFor } from './services/hub-updates.ts'
import type { Member } from './world/rows.ts'
import type { World } from './world/world.ts'

/** Games without builds. One has a name that is too long for every list. */
const beginnings = [
  'Paper Kingdom',
  'Lighthouse (prototype, spring 2026)',
  'The Clockmaker’s Apprentice and the Long Winter of the Seven Bells of Northern Harbour',
]

/** A set-up that is half finished, so that any member can continue it. */
function beginGameSetup(world: World, { userId }: Member): void {
  const setup: NewGameSetup['setup'] = {
    game: { name: 'Winter Ferry', target_platforms: ['windows', 'ps5'] },
    build: { name_format: ['VERSION', 'PLATFORM'] },
    channel: {
      supported_configurations: [],
      organize_channels_by: 'BY_PLATFORM',
      organize_tracks_by: 'BY_CONFIGURATION',
    },
    integration: { build_method: 'LOCAL', scm_software: 'PERFORCE' },
  }
  addGameSetup(world, { setup, in_progress: true, state: 'CHANNEL' }, { userId })
}

interface SampleOptions {
  /** Shows a banner across the top of every page. Turn it off for pictures of single screens. */
  hasBanner?: boolean
}

export function fillSampleStudio(studio: Backend, { hasBanner = true }: SampleOptions = {}): void {
  const { world } = studio
  const { ada, jonas, mina, luis, playtesters } = fillTeam(world)
  const comet = fillComet(world, playtesters)
  for (const channel of comet) channel.subscribe(ada, jonas, mina)

  const crowd = fillCrowd(world)
  const harbor = fillHarbor(studio, { ada, luis, crowd: [jonas, mina, ...crowd] })
  for (const name of beginnings) world.game(name)
  beginGameSetup(world, jonas)
  fillDemoGame(world, world.namespace)

  fillTestRoom(world)
  connectOutsideServices(world, ada, [world.game('Comet').row, harbor.row])
  inviteAda(world, ada, harbor.id)
  excludeLuis(world, luis, harbor.id)
  if (hasBanner) announceRelease(world)
  fillOtherStudios(world, ada)
  offerUpdatesFor(world, process.platform)
}

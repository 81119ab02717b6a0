/**
 * The studio that `npm start` opens. "Comet" is a tidy game, with one of each thing; "Harbor Lights" is the busy
 * one, with a second page of everything. Around them stand games that have just begun and other studios. Tests
 * that need only a few things make them in a studio of their own.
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

/** Games without a single build yet. One of them wants more room for its name than any list has. */
const beginnings = [
  'Paper Kingdom',
  'Lighthouse (prototype, spring 2026)',
  'The Clockmaker’s Apprentice and the Long Winter of the Seven Bells of Northern Harbour',
]

/** Has answered half of the questions, and left the rest to whoever goes on. */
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
  /** A banner across the top of every page, which pictures of single screens don't want. */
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

import { expect, test } from 'vitest'

import { gameSetupsOf } from '../../../studio/services/game-setups.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import { GameSetupCodec } from './records.ts'
import type { GameSetup, NewGameSetup } from './records.ts'

const newSetup: NewGameSetup = {
  setup: {
    game: { name: 'Comet', target_platforms: ['windows'] },
    build: { name_format: ['VERSION', 'MOON_PHASE'] },
    channel: {
      organize_channels_by: 'BY_PLATFORM',
      organize_tracks_by: '',
      supported_configurations: ['', 'DEBUG'],
    },
    integration: { build_method: 'LOCAL', scm_software: '' },
  },
  in_progress: true,
  state: 'CHANNEL',
}
const setup: GameSetup = {
  ...newSetup,
  id: 's1',
  created_at: '',
  created_by: null,
  deleted_at: null,
  updated_at: '',
}

checkOperations('game-setups', operations, ({ world }) => {
  const { namespace } = world
  gameSetupsOf(world).push({ ...setup, namespace })
  const SETUPS = `/profiling/namespaces/${namespace}/game-setups`
  return {
    fetchGameSetups: [
      {
        with: { namespace, queryParams: { limit: 1, offset: 0, inProgress: null } },
        asks: `GET ${SETUPS}?limit=1&offset=0`,
        reply: { data: [{ id: 's1' }] },
      },
      {
        with: { namespace, queryParams: { inProgress: false } },
        asks: `GET ${SETUPS}?inProgress=false`,
        reply: { data: [] },
      },
    ],
    fetchGameSetupById: { with: { namespace, gameSetupId: 's1' }, asks: `GET ${SETUPS}/s1`, reply: setup },
    fetchGameSetupLatest: { with: { namespace }, asks: `GET ${SETUPS}/latest?`, reply: setup },
    createGameSetup: {
      with: { namespace, bodyParams: newSetup },
      asks: `POST ${SETUPS}`,
      body: newSetup,
      reply: { ...newSetup, created_by: world.members[0]!.userId },
    },
  }
})

test.each([
  ['a finished wizard', { state: 'COMPLETED' }, true],
  ['no step yet', { state: '' }, true],
  ['a step in lower case', { state: 'completed' }, false],
  ['no author at all', { created_by: undefined }, false],
])('a game setup with %s', (_, fields, passes) => {
  expect(GameSetupCodec.is({ ...setup, ...fields })).toBe(passes)
})

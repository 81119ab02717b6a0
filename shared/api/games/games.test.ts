import { expect } from 'vitest'

import { feedbackProjectsOf } from '../../../studio/services/games.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'

checkOperations('games', operations, ({ world }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  world.game('Harbor')
  const GAMES = `/profiling/namespaces/${namespace}/games`
  const one = { namespace, gameId: comet.id }
  const project = { third_party_project_id: '10001', third_party_platform_name: 'atlassian' }
  const given = { projectId: '10001', platformName: 'atlassian' }
  const page = { namespace, offset: 0, limit: 20 }
  return {
    createGame: [
      {
        with: { namespace, name: 'Zephyr' },
        asks: `POST ${GAMES}`,
        body: { name: 'Zephyr' },
        reply: { name: 'Zephyr' },
        after: () => expect(world.versions.at(-1)?.game_id).toBe(world.games.at(-1)?.id),
      },
      {
        with: { namespace, name: 'Zephyr', gameSetupId: 's1' },
        asks: `POST ${GAMES}`,
        body: { name: 'Zephyr', game_setup_id: 's1' },
        reply: {},
        after: () => expect(world.games.at(-1)?.game_setup_id).toBe('s1'),
      },
    ],
    fetchGamesList: [
      {
        with: { ...page, sortBy: 'name:desc', gameName: '' },
        asks: `GET ${GAMES}?offset=0&limit=20&sortBy=name%3Adesc`,
        headers: 'token only',
        reply: { data: [{ name: 'Harbor' }, { name: 'Comet' }] },
      },
      {
        with: { ...page, sortBy: '', gameName: 'com' },
        asks: `GET ${GAMES}?offset=0&limit=20&gameName=com`,
        headers: 'token only',
        reply: { data: [{ id: comet.id, organization: { namespace } }] },
      },
    ],
    fetchGameById: { with: one, asks: `GET ${GAMES}/${comet.id}`, reply: { name: 'Comet' } },
    updateGame: {
      with: { ...one, ...given, name: 'Comet 2', description: '' },
      asks: `PUT ${GAMES}/${comet.id}`,
      body: { name: 'Comet 2', description: '', ...project },
      after: () => expect(comet.row).toMatchObject({ name: 'Comet 2', ...project }),
    },
    deleteGame: {
      with: one,
      asks: `DELETE ${GAMES}/${comet.id}`,
      after: () => expect(world.games.map(({ name }) => name)).toEqual(['Harbor']),
    },
    updateThirdPartyGameConfig: {
      with: { ...one, ...given, projectName: 'Comet' },
      asks: `PATCH /feedback/namespaces/${namespace}/games/${comet.id}`,
      body: { ...project, third_party_project_name: 'Comet' },
      after: () => expect(feedbackProjectsOf(world).get(comet.id)).toMatchObject(project),
    },
    deleteThirdPartyGameConfig: {
      with: one,
      asks: `DELETE /feedback/namespaces/${namespace}/games/${comet.id}`,
    },
  }
})

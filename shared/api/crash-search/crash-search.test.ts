import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'

checkOperations('crash-search', operations, ({ world }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  const harbor = world.game('Harbor Lights')
  const crash = comet.crash('Access violation', { build: comet.build() })
  harbor.crash('Access violation', { build: harbor.build() })
  const NAMESPACE = `/crashreporter/namespaces/${namespace}`
  return {
    searchGlobally: {
      with: { namespace, query: 'violation', limit: 1 },
      asks: `GET ${NAMESPACE}/search?query=violation&limit=1`,
      reply: { data: [{ type: 'crash' }], total_data: 2 },
    },
    searchByGameId: {
      with: { namespace, gameId: comet.id, query: 'violation' },
      asks: `GET ${NAMESPACE}/games/${comet.id}/search?query=violation`,
      reply: { data: [{ data: { issue_id: crash.issueId, game_name: 'Comet', version_string: '1.0' } }] },
    },
  }
})

import { expect } from 'vitest'

import { votesOf } from '../../../studio/services/assistant-votes.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'

checkOperations('assistant-vote', operations, ({ world }) => ({
  voteAIMessage: {
    with: { namespace: world.namespace, body: { message_id: 'm1', value: -1 } },
    asks: `POST /ai/namespaces/${world.namespace}/messages/vote`,
    body: { message_id: 'm1', value: -1 },
    moreHeaders: { 'x-kelvo-client-id': 'kelvo-hub-build' },
    after: () => expect([...votesOf(world).values()]).toEqual([-1]),
  },
}))

import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'

checkOperations('assistant-vote', operations, {
  voteAIMessage: {
    with: { namespace: 'studio', body: { message_id: 'm1', value: 0 } },
    asks: 'POST /ai/namespaces/studio/messages/vote',
    body: { message_id: 'm1', value: 0 },
    scripted: {},
    moreHeaders: { 'x-kelvo-client-id': 'kelvo-hub-build' },
  },
})

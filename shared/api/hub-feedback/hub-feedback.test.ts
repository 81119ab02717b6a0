/*
 * Checks that feedback is posted with the namespace in the path and only the three message fields
 * in the body, and that the test world then holds exactly that one message.
 */
import { expect } from 'vitest'

import { hubFeedbackOf } from '../../../studio/services/feedback.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'

const message = { display_name: 'Ada', email: 'ada@northlight.example', message: 'Nice hub.' }

checkOperations('hub-feedback', operations, ({ world }) => ({
  postFeedback: {
    with: { namespace: world.namespace, ...message },
    asks: `POST /notification/namespaces/${world.namespace}/feedback`,
    body: message,
    reply: { status: 200 },
    after: () => expect(hubFeedbackOf(world)).toEqual([message]),
  },
}))

/** What members think of the assistant's answers. The assistant itself is no part of the studio. */
import { createHmac } from 'node:crypto'

import { buildSettings } from '../../shared/build-settings.ts'
import { oneOf, record, text } from '../../shared/core/codec.ts'
import { MAX_REQUEST_AGE_MS } from '../../shared/request/signing.ts'
import { bodyOf, errorCodes, refuse, service } from '../http/service.ts'
import type { Call } from '../http/service.ts'
import { perWorld } from '../world/world.ts'

/** By "member/message": 1 for a good answer, -1 for a bad one. */
export const votesOf = perWorld(() => new Map<string, number>())

const VoteCodec = record({ message_id: text, value: oneOf(1, -1, 0) })

export const assistantVotes = service('assistant-votes', {
  'POST /ai/namespaces/{namespace}/messages/vote': (call) => {
    requireSignature(call)
    const { message_id, value } = bodyOf(call, VoteCodec)
    const key = `${call.member.userId}/${message_id}`
    if (value === 0) votesOf(call.world).delete(key)
    else votesOf(call.world).set(key, value)
    return {}
  },
})

const hmac = (key: string | Buffer, message: string) => createHmac('sha256', key).update(message)

/** The assistant's service takes only what the hub itself has signed, and that only for a while. */
function requireSignature({ method, url, headers, body, world }: Call): void {
  const [time = '', nonce = ''] = [headers['x-kelvo-timestamp'], headers['x-kelvo-nonce']].map(String)
  const key = hmac(buildSettings.requestSigning.label, headers.authorization!.slice('Bearer '.length))
  const signed = [time, nonce, method, url, JSON.stringify(body)].join('\n')
  const isSigned = headers['x-kelvo-signature'] === hmac(key.digest(), signed).digest('hex')
  if (!isSigned || Math.abs(world.clock.now() - Number(time)) > MAX_REQUEST_AGE_MS) {
    refuse(401, errorCodes.unauthorized, 'the request is not signed')
  }
}

/** The members' votes on the assistant's answers. */
import { oneOf, record, text } from '../../shared/core/codec.ts'
import { bodyOf, defineService } from '../http/service.ts'
import { perWorld } from '../world/world.ts'
import { requireSignature } from './assistant-signature.ts'

/** By "member/message": 1 for a good answer, -1 for a bad one. */
export const votesOf = perWorld(() => new Map<string, number>())

const VoteCodec = record({ message_id: text, value: oneOf(1, -1, 0) })

export const assistantVotes = defineService('assistant-votes', {
  'POST /ai/namespaces/{namespace}/messages/vote': (call) => {
    requireSignature(call)
    const { message_id, value } = bodyOf(call, VoteCodec)
    const key = `${call.member.userId}/${message_id}`
    if (value === 0) votesOf(call.world).delete(key)
    else votesOf(call.world).set(key, value)
    return {}
  },
})

import { shareChannel } from '../../../shared/api/channels/operations.ts'
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { makeHookError, mutation, once } from '../../foundation/backend/backend.ts'
import type { HookError, OfGame } from '../../foundation/backend/backend.ts'

interface Sharing extends OfGame {
  channelId: string
  bodyParams: { emails: readonly string[] }
  /** Addresses that an earlier try has invited. They are skipped. */
  invited?: Set<string>
}

interface Unshared {
  failure: ExtendedFetchErrors
  /** True if the invitations to some other addresses have worked. */
  isPartial: boolean
}

/** Sends one request for each address, so that one refused address does not affect the others. */
async function shareWithEach({ bodyParams: { emails }, invited = new Set(), ...channel }: Sharing) {
  async function invite(email: string) {
    const reply = await once(shareChannel)({ ...channel, bodyParams: { emails: [email] } })
    if (!isLeft(reply)) invited.add(email)
    return reply
  }
  const replies = await Promise.all(emails.filter((email) => !invited.has(email)).map(invite))
  const failures = replies.filter(isLeft)
  const [first] = failures
  if (!first) return right(true as const)
  return left<Unshared>({ failure: first.left, isPartial: failures.length < emails.length })
}

function tell({ failure, isPartial }: Unshared): HookError {
  const error = makeHookError(failure)
  return isPartial ? { ...error, message: 'Failed to share to some users' } : error
}

export const useShareChannelMultiple = mutation(shareWithEach, { tells: tell })

/** The member's accounts on other platforms, mainly the studio's issue tracker. */
import { invalidateThirdpartyCrashReporterTokenCache } from '../../../../shared/api/crash-tickets/operations.ts'
import { invalidateThirdpartyFeedbackReporterTokenCache } from '../../../../shared/api/feedback-tickets/operations.ts'
import {
  fetchLinkedAccountList,
  fetchLinkedAccountResources,
  linkAccount,
  setLinkAccountResources,
  unlinkAccount,
} from '../../../../shared/api/linked-accounts/operations.ts'
import { THIRD_PARTY_PLATFORM_ID } from '../../../../shared/api/linked-accounts/records.ts'
import { invalidateThirdpartyProfilingTokenCache } from '../../../../shared/api/project-boards/operations.ts'
import { isLeft, left } from '../../../../shared/core/result.ts'
import { APIAsyncParam } from '../../../../shared/request/api-param.ts'
import { MissingSessionError } from '../../../../shared/request/failures.ts'
import { fetchState, mutation, once, retried } from '../../../foundation/backend/backend.ts'
import type { OfNamespace } from '../../../foundation/backend/backend.ts'
import { freshErrors, screenErrors } from './screen-errors.ts'

/** The accounts of the member who is signed in. */
export const useLinkedAccountList = fetchState(async ({ apiAsyncParam, namespace }: OfNamespace) => {
  // The user id comes from the session, so callers give only the namespace. Both the session and
  // its id may be absent.
  const userId = (await APIAsyncParam.toSession(apiAsyncParam))?.user_id
  // Without a user there is nobody to list accounts for, so this fails before any request is sent.
  if (!userId) return left(MissingSessionError.make(null))
  return retried(fetchLinkedAccountList)({ apiAsyncParam, namespace, userId })
}, screenErrors)

/**
 * Unlike the list above, these three don't keep an old error once a new request begins.
 */
export const useFetchLinkedAccountResources = fetchState(once(fetchLinkedAccountResources), freshErrors)
export const useLinkUserAccount = mutation(once(linkAccount), { ...freshErrors, gives: 'reply' })
export const useSetLinkAccountResources = mutation(once(setLinkAccountResources), freshErrors)

/** These services cache the tracker's token and would continue to use it. */
const tokenKeepers = [
  once(invalidateThirdpartyProfilingTokenCache),
  once(invalidateThirdpartyCrashReporterTokenCache),
  once(invalidateThirdpartyFeedbackReporterTokenCache),
]

interface AccountToUnlink extends OfNamespace {
  platformId: string
  platformNamespace: string
}

/** If one of the services fails to delete its token, the account stays linked. */
export const useUnlinkUserAccount = mutation(async (account: AccountToUnlink) => {
  const { apiAsyncParam, namespace, platformId } = account
  // Only this platform has tokens to clear. Accounts of the others are unlinked directly.
  if (platformId === THIRD_PARTY_PLATFORM_ID.atlassian) {
    // One after another, stopping at the first failure. If the second service fails, the first has
    // already been told to forget its token, but the third isn't asked and the account isn't
    // unlinked. Another attempt starts again with the first.
    for (const forgetToken of tokenKeepers) {
      const forgotten = await forgetToken({ apiAsyncParam, namespace, platformId })
      if (isLeft(forgotten)) return forgotten
    }
  }
  // Receives the whole account, including `platformNamespace`, which the token services aren't
  // given.
  return once(unlinkAccount)(account)
}, screenErrors)

import { isLeft } from '../../shared/core/result.ts'
import type { ExtendedFetchErrors } from '../../shared/request/failures.ts'
import { describeFailure, useNotify } from '../foundation/overlay/overlay.ts'
import { useAppStateContainer, useMember } from '../foundation/state/state.ts'
import type { Reply } from '../page-shell/data/calls/in-bulk.ts'
import { t } from '../texts/texts.ts'

/** Tells the member why a step could not be recorded. */
export function describeEntryFailure(failure: ExtendedFetchErrors): string {
  const otherwise = t('onboarding.addOnboarding.error.message')
  return describeFailure(failure, otherwise) ?? otherwise
}

/** Returns a function for the replies to new entries. It shows a message if the entry could not be recorded. */
export function useNotifyOfFailure() {
  const notify = useNotify()
  const container = useAppStateContainer()
  const { userId } = useMember().user
  return (reply: Reply<unknown>): void => {
    // The reply may come late, when somebody else is signed in.
    if (isLeft(reply) && container.state.app.session?.user_id === userId)
      notify.warn(describeEntryFailure(reply.left))
  }
}

import type { ExtendedFetchErrors } from '../../shared/request/failures.ts'
import { describeFailure } from '../foundation/overlay/overlay.ts'
import { t } from '../texts/texts.ts'

/** Tells the member why a step could not be recorded. */
export function describeEntryFailure(failure: ExtendedFetchErrors): string {
  const otherwise = t('onboarding.addOnboarding.error.message')
  return describeFailure(failure, otherwise) ?? otherwise
}

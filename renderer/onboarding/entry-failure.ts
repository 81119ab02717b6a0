import { errorDecoder } from '../../shared/request/backend-error.ts'
import type { ExtendedFetchErrors } from '../../shared/request/failures.ts'
import { t } from '../texts/texts.ts'

/** Why a step could not be recorded, for the member. */
export const describeEntryFailure = ({ load }: ExtendedFetchErrors): string =>
  errorDecoder(load.data?.detail, t('onboarding.addOnboarding.error.message'))

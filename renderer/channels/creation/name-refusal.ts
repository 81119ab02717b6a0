import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import type { HookError } from '../../foundation/backend/backend.ts'
import { t } from '../../texts/texts.ts'

const CONFLICT = 409

/** Why the backend has refused a channel's name. Null if it gives no reason. */
export const describeNameRefusal = ({ error, message }: HookError): string | null =>
  ExtendedFetchErrorsHelper.matchHTTPError(error, CONFLICT)
    ? t('AppComponent.channelSetting.editChannelName.error.duplicate')
    : (message ?? null)

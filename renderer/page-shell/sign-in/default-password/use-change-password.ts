import { useState } from 'react'

import { extractServiceErrorCode } from '../../../../shared/request/backend-error.ts'
import type { ExtendedFetchErrors } from '../../../../shared/request/failures.ts'
import { useNotify } from '../../../foundation/overlay/overlay.ts'
import { AppStateUserHelper, useAppStateContainer, useMember } from '../../../foundation/state/state.ts'
import { CHANGE_PASSWORD_ERROR_CODES } from '../../../foundation/vocabulary/constants.ts'
import { t } from '../../../texts/texts.ts'
import { getIAMErrorTranslation } from '../../../widgets/screen/screen.ts'
import { useCurrentUser, useUpdateCurrentUserNewPassword } from '../../data/users.ts'

/** Replaces the password that the member was given. The updated user record then opens the hub. */
export function useChangePassword() {
  const container = useAppStateContainer()
  const { user } = useMember()
  const notify = useNotify()
  const update = useUpdateCurrentUserNewPassword()
  const current = useCurrentUser()
  const [isPwned, setIsPwned] = useState(false)

  function readUser() {
    notify.success(t('changePasswordPage.notification.successChangePassword'))
    // Keep the current roles, because the loaded ones may belong to another namespace.
    const keep = (fetched: typeof user) =>
      void AppStateUserHelper.setUser(container, { ...fetched, roles: user.roles })
    void current.fetchData(
      {},
      {
        onSuccess: keep,
        onError() {
          notify.warn(t('changePasswordPage.notification.failedToFetchUser'))
          keep({ ...user, defaultPassword: false })
        },
      },
    )
  }

  function explain(failure: ExtendedFetchErrors) {
    if (extractServiceErrorCode(failure) === CHANGE_PASSWORD_ERROR_CODES.PASSWORD_IS_PWNED)
      return setIsPwned(true)
    const message = getIAMErrorTranslation(failure)
    if (message) notify.warn(message)
  }

  return {
    isChanging: update.isLoading,
    isReadingUser: current.isFetching,
    /** True when the password is known from a data breach. */
    isPwned,
    forgetPwned: () => setIsPwned(false),
    changePassword: (newPassword: string) =>
      void update.mutate(
        { namespace: user.namespace, newPassword, languageTag: '' },
        { onSuccess: readUser, onError: ({ error }) => explain(error) },
      ),
  }
}

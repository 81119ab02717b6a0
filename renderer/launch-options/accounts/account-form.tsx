import { useState } from 'react'

import { useTask } from '../../foundation/hooks/hooks.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  ButtonVariant,
  FormDialog,
  FormInput,
  Note,
  ThreeDotsLoading,
} from '../../widgets/screen/screen.ts'
import type { Account } from './accounts.ts'
import { explainLogin, judgeLogin, useLogins } from './logins.ts'
import type { LoginAttempt } from './logins.ts'
import styles from './accounts.module.css'

interface AccountFormProps {
  namespace: string
  gameId: string
  /** The e-mail of the account whose password changes. Missing for a new account. */
  editedEmail?: string
  isTaken(email: string): boolean
  onSave(account: Pick<Account, 'email' | 'password'>): Promise<void>
  onClose(): void
}

/** Adds or changes an account. It can be saved only after a successful sign-in. */
export function AccountForm(props: AccountFormProps) {
  const { namespace, gameId, editedEmail, isTaken, onSave, onClose } = props
  const [email, setEmail] = useState(editedEmail ?? '')
  const [password, setPassword] = useState('')
  const { isBusy: isSaving, run } = useTask()
  const logins = useLogins({ namespace, gameId })
  const login = logins.of(email)
  const isRunning = login?.phase === 'running'
  const isProved = login?.phase === 'done' && judgeLogin(login.result) === 'valid'
  // The fields are locked from the check on, so that only checked values can be saved.
  const isFixed = isRunning || isProved

  return (
    <FormDialog
      title={
        editedEmail === undefined
          ? t('GameInstallation.CustomPlayDialog.TXCloudAddModal.dialogTitle.add')
          : t('GameInstallation.CustomPlayDialog.TXCloudEditModal.dialogTitle.edit')
      }
      action={t('GameInstallation.CustomPlayDialog.TXCloudEditModal.save')}
      onAction={isProved ? () => run(() => onSave({ email, password })) : undefined}
      isBusy={isSaving}
      onClose={onClose}
    >
      <FormInput
        label="Email"
        required
        disabled={isFixed || editedEmail !== undefined}
        value={email}
        onChange={({ target }) => setEmail(target.value)}
      />
      <FormInput
        label="Password"
        required
        type="password"
        disabled={isFixed}
        value={password}
        onChange={({ target }) => setPassword(target.value)}
      />
      <div className={styles.proof}>
        <Button
          buttonVariant={ButtonVariant.secondary}
          disabled={email === '' || isTaken(email) || isProved}
          isLoading={isRunning}
          loadingLabel={
            <>
              <ThreeDotsLoading loadingSize="sm" />
              {t('GameInstallation.CustomPlayDialog.TXCloudEditModal.validateButton.validating')}
            </>
          }
          onClick={() => void logins.login({ email, password })}
        >
          {t('GameInstallation.CustomPlayDialog.TXCloudEditModal.validateButton.validate')}
        </Button>
        {isTaken(email) ? (
          <Note type="warning">
            {t('GameInstallation.CustomPlayDialog.TXCloudEditModal.emailDuplicated')}
          </Note>
        ) : (
          <Outcome login={login} />
        )}
      </div>
      <p className={styles.explanation}>
        {t('GameInstallation.CustomPlayDialog.TXCloudEditModal.validationExplanation')}
      </p>
    </FormDialog>
  )
}

function Outcome({ login }: { login: LoginAttempt | undefined }) {
  if (login?.phase !== 'done') return null
  const verdict = judgeLogin(login.result)
  if (verdict !== 'valid')
    return <Note type={verdict === 'invalid' ? 'failed' : 'warning'}>{explainLogin(login.result)}</Note>
  return <Note type="ok">{t('GameInstallation.CustomPlayDialog.TXCloudEditModal.validationSuccess')}</Note>
}

import { useState } from 'react'

import { isLeft } from '../../../shared/core/result.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { t } from '../../texts/texts.ts'
import { Button, ButtonVariant, FailedState, FormDialog, LoadingState } from '../../widgets/screen/screen.ts'
import { AccountForm } from './account-form.tsx'
import { AccountTable } from './account-table.tsx'
import { addAccount, editAccount, pushAccountToTop, removeAccount } from './accounts.ts'
import type { Account, Accounts } from './accounts.ts'
import { judgeLogin } from './logins.ts'
import type { Logins } from './logins.ts'
import type { useAccounts } from './use-accounts.ts'

interface AccountChoiceProps {
  namespace: string
  gameId: string
  accounts: ReturnType<typeof useAccounts>
  logins: Logins
  /** Called when the member has changed an account's password. */
  onEdited(account: Pick<Account, 'email' | 'password'>): void
  onUse(account: Account): void
  onClose(): void
}

/** Lists the member's test accounts, to check, change and choose one. */
export function AccountChoice(props: AccountChoiceProps) {
  const { namespace, gameId, accounts, logins, onEdited, onUse, onClose } = props
  const { stored, change } = accounts
  const list = stored && !isLeft(stored) ? stored.right : []
  const [marked, setMarked] = useState<{ account: Account; of: Accounts } | null>(null)
  // After a change of the list, the first account is selected: it is the one that was added, edited or checked last.
  const chosen = marked?.of === list ? marked.account : list[0]
  /** The e-mail of the account that is being edited. Missing for a new account. */
  const [form, setForm] = useState<{ editedEmail?: string } | null>(null)
  const notify = useNotify()

  async function remove({ email }: Account) {
    const after = await change(removeAccount(email))
    if (isLeft(after) || after.right.some((account) => account.email === email)) return
    logins.forget(email)
    notify.success(t('GameInstallation.CustomPlayDialog.toast.deleteAccountSuccessful'))
  }

  async function validate(account: Account) {
    const result = await logins.login(account)
    if (result && judgeLogin(result) === 'valid') await change(pushAccountToTop(account.email))
  }

  async function save(account: Pick<Account, 'email' | 'password'>) {
    const isNew = form?.editedEmail === undefined
    await change(isNew ? addAccount(account) : editAccount(account))
    // The form has just signed in with this account.
    logins.markAsValidLocally(account.email)
    if (!isNew) onEdited(account)
    setForm(null)
  }

  return (
    <FormDialog
      title={t('GameInstallation.CustomPlayDialog.TXCloudManagementModal.title')}
      action={t('GameInstallation.CustomPlayDialog.TXCloudManagementModal.action.use')}
      onAction={chosen && (() => onUse(chosen))}
      onClose={onClose}
    >
      {!stored && <LoadingState />}
      {stored && isLeft(stored) && <FailedState title="Error" message="The accounts cannot be read." />}
      {stored && !isLeft(stored) && (
        <>
          <AccountTable
            accounts={list}
            chosen={chosen}
            logins={logins}
            onChoose={(account) => setMarked({ account, of: list })}
            onValidate={(account) => void validate(account)}
            onEdit={({ email }) => setForm({ editedEmail: email })}
            onRemove={(account) => void remove(account)}
          />
          <div>
            <Button buttonVariant={ButtonVariant.link} onClick={() => setForm({})}>
              {t('GameInstallation.CustomPlayDialog.TXCloudManagementModal.tableFooter.addNew')}
            </Button>
          </div>
        </>
      )}
      {form && (
        <AccountForm
          {...form}
          namespace={namespace}
          gameId={gameId}
          isTaken={(email) => email !== form.editedEmail && list.some((account) => account.email === email)}
          onSave={save}
          onClose={() => setForm(null)}
        />
      )}
    </FormDialog>
  )
}

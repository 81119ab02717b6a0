import { useState } from 'react'

import { isLeft } from '../../../shared/core/result.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { EditIcon, TrashCanIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { Radio } from '../../widgets/app/radio.tsx'
import { Button, ButtonSize, ButtonVariant } from '../../widgets/corelib/button.tsx'
import { ScrollTable } from '../../widgets/corelib/scroll-table.tsx'
import { FailedState, FormDialog, LoadingState } from '../../widgets/screen/screen.ts'
import { AccountForm } from './account-form.tsx'
import { LoginMark } from './login-mark.tsx'
import styles from './accounts.module.css'
import { addAccount, editAccount, moveToTop, removeAccount } from './accounts.ts'
import type { Account, Accounts } from './accounts.ts'
import { judgeLogin } from './logins.ts'
import type { Logins } from './logins.ts'
import type { useAccounts } from './use-accounts.ts'

interface AccountChoiceProps {
  namespace: string
  gameId: string
  accounts: ReturnType<typeof useAccounts>
  logins: Logins
  /** The password of an account has changed. */
  onEdited(account: Pick<Account, 'email' | 'password'>): void
  onUse(account: Account): void
  onClose(): void
}

/** The member's test accounts: which of them are good, and which one to use. */
export function AccountChoice(props: AccountChoiceProps) {
  const { namespace, gameId, accounts, logins, onEdited, onUse, onClose } = props
  const { stored, change } = accounts
  const list = stored && !isLeft(stored) ? stored.right : []
  const [marked, setMarked] = useState<{ account: Account; of: Accounts } | null>(null)
  // A list that has changed begins with what is most likely wanted.
  const chosen = marked?.of === list ? marked.account : list[0]
  /** The e-mail of the account that is edited, or none for a new one. */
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
    if (result && judgeLogin(result) === 'valid') await change(moveToTop(account.email))
  }

  async function save(account: Pick<Account, 'email' | 'password'>) {
    if (form?.editedEmail === undefined) {
      await change(addAccount(account))
      logins.markValid(account.email)
    } else {
      await change(editAccount(account))
      onEdited(account)
    }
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

interface AccountTableProps {
  accounts: Accounts
  chosen: Account | undefined
  logins: Logins
  onChoose(account: Account): void
  onValidate(account: Account): void
  onEdit(account: Account): void
  onRemove(account: Account): void
}

function AccountTable({ accounts, chosen, logins, ...on }: AccountTableProps) {
  const edit = t('GameInstallation.CustomPlayDialog.TXCloudManagementModal.tableHead.edit')
  const remove = t('GameInstallation.CustomPlayDialog.TXCloudManagementModal.tableHead.delete')
  const icon = { buttonVariant: ButtonVariant.text, buttonSize: ButtonSize.small }
  return (
    <ScrollTable
      className={styles.table}
      isTableDataExist={accounts.length > 0}
      noDataText="No accounts yet"
      tableHead={() => (
        <tr>
          <th aria-label="Chosen" />
          <th>{t('GameInstallation.CustomPlayDialog.TXCloudManagementModal.tableHead.email')}</th>
          <th>{t('GameInstallation.CustomPlayDialog.TXCloudManagementModal.tableHead.validate')}</th>
          <th>{edit}</th>
          <th>{remove}</th>
        </tr>
      )}
      tableContent={() =>
        accounts.map((account) => (
          <tr key={account.email}>
            <td>
              <Radio checked={account === chosen} onClick={() => on.onChoose(account)} />
            </td>
            <td>{account.email}</td>
            <td>
              <span className={styles.state}>
                <Button
                  buttonVariant={ButtonVariant.secondary}
                  buttonSize={ButtonSize.small}
                  onClick={() => on.onValidate(account)}
                >
                  {t('GameInstallation.CustomPlayDialog.TXCloudManagementModal.account.action.validate')}
                </Button>
                <LoginMark login={logins.of(account.email)} />
              </span>
            </td>
            <td>
              <Button
                {...icon}
                title={edit}
                icon={<EditIcon size={16} />}
                onClick={() => on.onEdit(account)}
              />
            </td>
            <td>
              <Button
                {...icon}
                title={remove}
                icon={<TrashCanIcon size={16} />}
                onClick={() => on.onRemove(account)}
              />
            </td>
          </tr>
        ))
      }
    />
  )
}

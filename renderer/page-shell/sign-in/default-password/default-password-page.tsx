import { useState } from 'react'

import { usePasswordEstimator } from '../../../foundation/validation/validation.ts'
import { CheckIcon } from '../../../icons/app/app-icons.ts'
import { WarningCircleIcon } from '../../../icons/core/core-icons.ts'
import { t } from '../../../texts/texts.ts'
import {
  Button,
  FormInput,
  KelvoLogoWithTag,
  LoadingState,
  PasswordTooltip,
  PwnedPasswordErrorDialog,
} from '../../../widgets/screen/screen.ts'
import { Page, PageContentSection } from '../../frame/layout.tsx'
import { TopBar } from '../../frame/top-bar.tsx'
import styles from './default-password.module.css'
import { judgeNewPassword, judgeRepeatedPassword } from './judge-password.ts'
import { useChangePassword } from './use-change-password.ts'

/** The only page that members see until they have replaced the password that they were given. */
export const DefaultPasswordPage = () => (
  <Page>
    <PageContentSection>
      <TopBar hideNavbar isHideHelpMenu isHideNotificationBar isHideAIMenu />
      <ChangeDefaultPassword />
    </PageContentSection>
  </Page>
)

function ChangeDefaultPassword() {
  // Load this early, so that passwords are checked from the first letter on.
  usePasswordEstimator()
  const [password, setPassword] = useState<string | null>(null)
  const [repeated, setRepeated] = useState<string | null>(null)
  const { isChanging, isReadingUser, isPwned, forgetPwned, changePassword } = useChangePassword()
  const passwordFault = password === null ? null : judgeNewPassword(password)
  const repeatedFault = repeated === null ? null : judgeRepeatedPassword(password ?? '', repeated)
  const isValid = Boolean(password && repeated) && !passwordFault && !repeatedFault
  const confirm = () => {
    if (isValid && password) changePassword(password)
  }

  if (isReadingUser) return <LoadingState />
  return (
    <main className={styles.page}>
      <form className={styles.form} onKeyDown={({ key }) => key === 'Enter' && confirm()}>
        <KelvoLogoWithTag isSquare className={styles.sign} />
        <h1 className={styles.title}>{t('changeDefaultPasswordPage.title')}</h1>
        <PasswordField
          label={t('changeDefaultPasswordPage.input.label.password')}
          value={password}
          fault={passwordFault}
          disabled={isChanging}
          onChange={setPassword}
          hasGuidelines
        />
        <PasswordField
          label={t('changeDefaultPasswordPage.input.label.retypePassword')}
          value={repeated}
          fault={repeatedFault}
          disabled={isChanging}
          onChange={setRepeated}
        />
        <Button fixed disabled={!isValid} isLoading={isChanging} onClick={confirm}>
          {t('changeDefaultPasswordPage.button.confirm')}
        </Button>
      </form>
      <footer className={styles.foot}>
        {t('loginNamespacePage.poweredBy')}
        <KelvoLogoWithTag isSquare className={styles.logo} />
      </footer>
      {isPwned && <PwnedPasswordErrorDialog onButtonClick={forgetPwned} />}
    </main>
  )
}

interface PasswordFieldProps {
  label: string
  /** Null until the member has typed something. */
  value: string | null
  fault: string | null
  disabled: boolean
  onChange(value: string): void
  hasGuidelines?: boolean
}

function PasswordField({ label, value, fault, disabled, onChange, hasGuidelines }: PasswordFieldProps) {
  const mark = fault ? (
    <WarningCircleIcon size={16} className={styles.wrong} />
  ) : (
    <CheckIcon size={16} className={styles.right} />
  )
  return (
    <FormInput
      type="password"
      label={label}
      required
      placeholder="• • • • • • • • •"
      value={value ?? ''}
      errorMessage={fault}
      disabled={disabled}
      icon={value !== null && mark}
      iconPosition="right"
      tooltip={hasGuidelines && <PasswordTooltip newPassword={{ value: value ?? '' }} />}
      onChange={({ target }) => onChange(target.value)}
    />
  )
}

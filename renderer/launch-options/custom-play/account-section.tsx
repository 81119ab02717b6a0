import { useState } from 'react'
import type { ReactNode } from 'react'

import { isLeft } from '../../../shared/core/result.ts'
import { UICustomizationHelper, useUICustomization } from '../../foundation/customization/customization.tsx'
import { t } from '../../texts/texts.ts'
import {
  Badge,
  BadgeStyles,
  Button,
  ButtonVariant,
  Note,
  Radio,
  RadioGroup,
  ThreeDotsLoading,
} from '../../widgets/screen/screen.ts'
import { AccountChoice } from '../accounts/account-choice.tsx'
import type { Account } from '../accounts/accounts.ts'
import { LoginMark } from '../accounts/login-mark.tsx'
import type { Logins } from '../accounts/logins.ts'
import { useAccounts } from '../accounts/use-accounts.ts'
import styles from './custom-play.module.css'
import { usePlatformClient } from './use-platform-client.ts'

interface AccountSectionProps {
  namespace: string
  gameId: string
  /** Whether this kind of build can be started with an account. */
  isEnabled: boolean
  /** Why it can't. */
  disableReason: ReactNode
  chosen: Account | null
  logins: Logins
  onChoose(account: Account | null): void
}

/** Lets the member choose a test account, with which the game will be signed in. */
export function AccountSection(props: AccountSectionProps) {
  const { namespace, gameId, isEnabled, disableReason, chosen, logins, onChoose } = props
  const [isSelecting, setIsSelecting] = useState(false)
  const accounts = useAccounts(namespace)
  const client = usePlatformClient({ namespace, gameId }, isEnabled)
  const productLabel = UICustomizationHelper.getProductLabel(useUICustomization())
  const isOff = !isEnabled || client.state !== 'there'
  const reason = isEnabled
    ? client.reason
    : (disableReason ?? t('GameInstallation.CustomPlayDialog.UseTarvexAccount.Radio.DisabledOnConsole'))
  const login = chosen && logins.of(chosen.email)
  const hasFailed = login?.phase === 'done' && isLeft(login.result)

  return (
    <section className={styles.accounts}>
      <h3>{t('GameInstallation.CustomPlayDialog.TXCloudMenuItem.title')}</h3>
      {reason && <Note type="error">{reason}</Note>}
      <p>{t('GameInstallation.CustomPlayDialog.TXCloudMenuItem.description', { productLabel })}</p>
      <RadioGroup name={t('GameInstallation.CustomPlayDialog.TXCloudMenuItem.title')} className={styles.rows}>
        <div onClick={() => !isOff && onChoose(null)}>
          <Radio
            checked={!isOff && !chosen}
            disabled={isOff}
            label={t('GameInstallation.CustomPlayDialog.TXCloudMenuItem.Radio.DoNotUseTXCloudAccount')}
          />
        </div>
        <div className={styles.account}>
          <div onClick={() => !isOff && setIsSelecting(true)}>
            <Radio
              checked={chosen !== null}
              disabled={isOff}
              label={t('GameInstallation.CustomPlayDialog.UseTarvexAccount.Radio.UseTarvexAccount')}
            />
          </div>
          {chosen && (
            <>
              <Badge className={BadgeStyles.normalCase} title={chosen.email}>
                {chosen.email}
              </Badge>
              {hasFailed && <LoginMark login={login} />}
              <Button buttonVariant={ButtonVariant.link} onClick={() => setIsSelecting(true)}>
                Change
              </Button>
            </>
          )}
        </div>
        {client.state === 'asking' && <ThreeDotsLoading className={styles.waiting} />}
      </RadioGroup>
      {isSelecting && (
        <AccountChoice
          namespace={namespace}
          gameId={gameId}
          accounts={accounts}
          logins={logins}
          onEdited={({ email, password }) => chosen?.email === email && onChoose({ ...chosen, password })}
          onUse={(account) => {
            onChoose(account)
            setIsSelecting(false)
          }}
          onClose={() => setIsSelecting(false)}
        />
      )}
    </section>
  )
}

import type { ReactNode } from 'react'

import { useMainValue } from '../../foundation/bridge/use-main-value.ts'
import { UICustomizationHelper, useUICustomization } from '../../foundation/customization/customization.tsx'
import { nimbrelProtocolModuleProxy } from '../../foundation/proxies/proxies.ts'
import { ErrorGeneralIcon } from '../../icons/app/app-icons.ts'
import { t } from '../../texts/texts.ts'
import { Button, ErrorContent, ErrorContentShell, ThreeDotsLoading } from '../../widgets/screen/screen.ts'
import { Wordmark } from '../wordmark.tsx'
import { describeLoginError } from './login-error.ts'
import { LoginWall } from './login-wall.tsx'
import styles from './login.module.css'
import { useLogin } from './use-login.ts'
import type { LoginState } from './use-login.ts'

/**
 * Renders nothing until the hub knows the scheme of its links, since the browser can only return through such a link.
 */
export function Login() {
  const [protocol] = useMainValue(nimbrelProtocolModuleProxy.getProtocol)
  return protocol && <LoginFlow protocol={protocol} />
}

function LoginFlow({ protocol }: { protocol: string }) {
  const [state, start] = useLogin(protocol)
  return <LoginScreen state={state} onStart={start} />
}

export function LoginScreen({ state, onStart }: { state: LoginState; onStart(): void }) {
  switch (state.phase) {
    case 'idle':
      return (
        <LoginShell title="Every build of your game, in one place">
          <Button buttonSize="extraLarge" onClick={onStart}>
            {t('Login.button')}
          </Button>
        </LoginShell>
      )
    case 'acquiringCode':
      return <LoginAcquiringAuthorizationCode onRetriggerLogin={onStart} />
    case 'acquiringToken':
      return (
        <LoginShell title={t('Login.loading.loggingIn')}>
          <p>{t('Login.loading.description')}</p>
          <ThreeDotsLoading />
        </LoginShell>
      )
    case 'signedIn':
      return <LoginShell title={t('Login.loggedIn')} />
    case 'failed':
      return <LoginFailed {...state} onStart={onStart} />
  }
}

const LoginAcquiringAuthorizationCode = ({ onRetriggerLogin }: { onRetriggerLogin(): void }) => (
  <LoginShell title={t('Login.waitingProcess')}>
    <p>{t('Login.waitingProcess.description')}</p>
    <p>
      {t('Login.waitingProcess.link').trim()}{' '}
      <Button buttonVariant="link" onClick={onRetriggerLogin}>
        {t('Login.waitingProcess.link.here')}
      </Button>
    </p>
    <ThreeDotsLoading />
  </LoginShell>
)

type LoginFailedProps = Extract<LoginState, { phase: 'failed' }> & { onStart(): void }

function LoginFailed({ error, repeat, onStart }: LoginFailedProps) {
  const { title, message, refresh } = describeLoginError(error)
  const onRefresh = refresh === 'start anew' ? onStart : repeat
  return (
    <div className={styles.login}>
      <ErrorContentShell>
        <ErrorContent
          errorImage={<ErrorGeneralIcon />}
          errorTitle={title}
          errorMessage={message}
          onRefresh={refresh && (() => onRefresh())}
        />
      </ErrorContentShell>
    </div>
  )
}

function LoginShell({ title, children }: { title: string; children?: ReactNode }) {
  const look = UICustomizationHelper.getPageOverride(useUICustomization())['loginPage.ContainerStyle']
  return (
    <div className={typeof look === 'string' ? look : styles.login}>
      <LoginWall />
      <main className={styles.text}>
        <Wordmark />
        <h1>{title}</h1>
        {children}
      </main>
    </div>
  )
}

import {
  NotificationErrorIcon,
  NotificationSuccessIcon,
  WarningOutlineIcon,
} from '../../icons/app/app-icons.ts'
import { ThreeDotsLoading } from '../../widgets/screen/screen.ts'
import styles from './accounts.module.css'
import { explainLogin, judgeLogin } from './logins.ts'
import type { LoginAttempt } from './logins.ts'

/** What screen readers call the icon. */
const names = { invalid: 'Email or password incorrect.', unclear: 'Unable to Validate.' }

/** An icon for the result of the account's last login. Its tooltip says why a login failed. */
export function LoginMark({ login }: { login: LoginAttempt | undefined }) {
  if (!login) return null
  if (login.phase === 'running') return <ThreeDotsLoading loadingSize="sm" />
  const verdict = judgeLogin(login.result)
  if (verdict === 'valid') return <NotificationSuccessIcon size={16} />
  return (
    <span
      role="img"
      aria-label={names[verdict]}
      className={styles[verdict]}
      title={explainLogin(login.result)}
    >
      {verdict === 'invalid' ? <NotificationErrorIcon size={16} /> : <WarningOutlineIcon size={16} />}
    </span>
  )
}

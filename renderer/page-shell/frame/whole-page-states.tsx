/** Messages that replace the hub's pages while these can't be shown. */
import type { ReactNode } from 'react'

import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { StatusCodes } from '../../../shared/request/status-codes.ts'
import { describeFailure } from '../../foundation/overlay/overlay.ts'
import {
  AppStateSessionHelper,
  AppStateUserHelper,
  useAppStateContainer,
} from '../../foundation/state/state.ts'
import { EmptyDataIcon, ErrorGeneralIcon } from '../../icons/app/app-icons.ts'
import { RichText, t } from '../../texts/texts.ts'
import { ActionBar, Button, ThreeDotsLoading, getCommonErrorTitle } from '../../widgets/screen/screen.ts'
import styles from './whole-page-states.module.css'

interface WholePageProps {
  picture?: ReactNode
  title: ReactNode
  message?: ReactNode
  children?: ReactNode
}

export const WholePage = ({ picture, title, message, children }: WholePageProps) => (
  <div className={styles.whole} role="status">
    {picture}
    <h1>{title}</h1>
    {message && <p>{message}</p>}
    {children && <div className={styles.buttons}>{children}</div>}
  </div>
)

/** For members whose account is refused for good, but who may have another one. */
export const LogOutButton = () => (
  <Button buttonVariant="secondary" onClick={AppStateSessionHelper.clearSession}>
    {t('navigation.usermenu.logout')}
  </Button>
)

const reload = () => window.location.reload()

export function UserNotFound() {
  const container = useAppStateContainer()
  function restart() {
    AppStateSessionHelper.clearSession()
    void AppStateUserHelper.clearUser(container).then(reload)
  }
  return (
    <WholePage
      picture={<ErrorGeneralIcon />}
      title={t('userNotFound.title')}
      message={t('userNotFound.description')}
    >
      <Button buttonVariant="secondary" onClick={restart}>
        {t('userNotFound.button.restart')}
      </Button>
    </WholePage>
  )
}

const signInDown = {
  title: 'Sign-in service not available',
  message: 'Your sign-in has expired and cannot be renewed right now. Please try again later.',
}

/** Disappears by itself once the member has a new token. */
export const SignInDownContent = () => (
  <WholePage picture={<ErrorGeneralIcon />} {...signInDown}>
    <LogOutButton />
  </WholePage>
)

interface UserFailedProps {
  failure: ExtendedFetchErrors
  isTrying: boolean
}

/** Shown when the member's own record can't be read. */
export function UserFailed({ failure, isTrying }: UserFailedProps) {
  const container = useAppStateContainer()
  // The hub retries as soon as it has a new token. So if the refusal stays, the token can't be renewed.
  const isSignInDown = ExtendedFetchErrorsHelper.matchHTTPError(failure, StatusCodes.UNAUTHORIZED)
  const text = isSignInDown
    ? signInDown
    : { title: getCommonErrorTitle(failure), message: describeFailure(failure) }
  return (
    <WholePage picture={<ErrorGeneralIcon />} {...text}>
      <LogOutButton />
      <Button
        buttonVariant="secondary"
        isLoading={isTrying}
        onClick={() => void AppStateUserHelper.fetchAgain(container)}
      >
        {t('noNetwork.button.retry')}
      </Button>
    </WholePage>
  )
}

/** For the time before the top bar is there. Then the window has only its own buttons. */
export const WholeWindow = ({ children }: { children: ReactNode }) => (
  <div className={styles.window}>
    <header className={styles.strip}>
      <ActionBar />
    </header>
    {children}
  </div>
)

export const NoNetworkContent = () => (
  <WholePage picture={<ErrorGeneralIcon />} title={t('noNetwork.title')} message={t('noNetwork.description')}>
    <Button buttonVariant="secondary" onClick={reload}>
      {t('noNetwork.button.retry')}
    </Button>
  </WholePage>
)

export const EmptyNamespacePage = () => (
  <WholePage
    picture={<EmptyDataIcon />}
    title={t('EmptyNamespacePage.title')}
    message={<RichText i18nKey="EmptyNamespacePage.desc" components={{ 1: <br /> }} />}
  >
    <Button buttonVariant="secondary" onClick={reload}>
      {t('common.reload')}
    </Button>
  </WholePage>
)

export const FetchingDataPage = () => (
  <WholePage
    picture={<ThreeDotsLoading />}
    title="Fetching data ..."
    message="Please wait while we fetch the required data"
  />
)

import { isWebPage, NimbrelBackendError } from '../../shared/request/backend-error.ts'
import type { ExtendedFetchErrors } from '../../shared/request/failures.ts'
import { WarningOutlineIcon } from '../icons/app/app-icons.ts'
import { LogOutButton, WholePage } from '../page-shell/frame/whole-page-states.tsx'
import { t } from '../texts/texts.ts'
import { Button } from '../widgets/screen/screen.ts'

/** The backend's own words, with the code that support asks for. */
function quoteReply(reply = ''): string {
  const refusal = NimbrelBackendError.fromJSONString(reply)
  if (refusal) return `${refusal.errorCode} - ${refusal.errorMessage}`
  return isWebPage(reply) ? '' : reply
}

const isServerFault = (status: number): boolean => status >= 500 && status <= 599

function describe({ load }: ExtendedFetchErrors): { title: string; message?: string } {
  switch (load.sign) {
    case 'FetchErrorNetwork':
      return { title: t('BeforeOnboardingPage.error.network.title') }
    case 'FetchErrorWithResponse':
      return {
        title: isServerFault(load.data.code)
          ? t('BeforeOnboardingPage.error.server.title')
          : t('BeforeOnboardingPage.error.unsync.title'),
        message: quoteReply(load.data.detail),
      }
    default:
      return {
        title: t('BeforeOnboardingPage.error.decode.title'),
      }
  }
}

export const OnboardingFailed = ({ failure }: { failure: ExtendedFetchErrors }) => (
  <WholePage picture={<WarningOutlineIcon />} {...describe(failure)}>
    <LogOutButton />
    <Button buttonVariant="secondary" onClick={() => window.location.reload()}>
      {t('BeforeOnboardingPage.error.retry')}
    </Button>
  </WholePage>
)

import { useState } from 'react'
import type { ReactNode } from 'react'

import { intoAPIParamURLs } from '../../shared/frame/app-vars.ts'
import type { AppVars } from '../../shared/frame/app-vars.ts'
import { APIAsyncParam } from '../../shared/request/api-param.ts'
import { APIAsyncParamContext } from '../foundation/bridge/api-async-param.tsx'
import { useAppVars } from '../foundation/bridge/app-vars.ts'
import { ProviderStack } from '../foundation/hooks/hooks.ts'
import { ToastNotificationSuite } from '../foundation/overlay/overlay.ts'
import { AppStateSessionHelper, CurrentUserNamespaceProvider } from '../foundation/state/state.ts'
import {
  DialogRootElement,
  PopTextRootElement,
  ThemeSwitchProvider,
  ViewportAwareTooltipRootElement,
} from '../widgets/screen/screen.ts'
import { GlobalServices } from './page-services/global-services.ts'
import { SelfUpdateWorkerProvider } from './self-update/self-update-worker.ts'

interface WithChildren {
  children: ReactNode
}

/**
 * The longest wait for a reply. A dialog that waits for the backend can't be closed, and after a laptop has slept the
 * reply may never come.
 */
export const ANSWER_PATIENCE_MS = 120_000

function makeAPIAsyncParam(appVars: AppVars): APIAsyncParam {
  const urls = intoAPIParamURLs(appVars)
  const param = {
    urls,
    getSessionFn: AppStateSessionHelper.safeGetSession,
    getForUnauthorized: () => ({ urls }),
    getAbortControllerSignal: () => undefined,
  }
  return APIAsyncParam.withAnswerLimit(param, { limitMs: ANSWER_PATIENCE_MS })
}

function APIAsyncParamProvider({ children }: WithChildren) {
  const appVars = useAppVars()
  const [param] = useState(() => makeAPIAsyncParam(appVars))
  return <APIAsyncParamContext value={param}>{children}</APIAsyncParamContext>
}

/** The containers for dialogs, toasts and tooltips cover the page, and each other, in this order. */
const providers = [
  DialogRootElement.ProvideFromNewElement,
  PopTextRootElement.ProvideFromNewElement,
  ToastNotificationSuite.Provide,
  ViewportAwareTooltipRootElement.ProvideFromNewElement,
  CurrentUserNamespaceProvider,
  ThemeSwitchProvider,
  APIAsyncParamProvider,
  SelfUpdateWorkerProvider,
]

/** Everything that all screens may use. Mounted as long as the page lives. */
export const GlobalProviders = ({ children }: WithChildren) => (
  <ProviderStack providers={providers}>
    <GlobalServices />
    {children}
  </ProviderStack>
)

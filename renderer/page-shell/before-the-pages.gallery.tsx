import type { ReactNode } from 'react'

import type { AppVars } from '../../shared/frame/app-vars.ts'
import { CheckUpdateNetworkError } from '../../shared/frame/updater/errors.ts'
import { FetchErrorNetwork, FetchErrorWithResponse } from '../../shared/request/failures.ts'
import { AppVarsContext } from '../foundation/bridge/app-vars.ts'
import { Example, Row, Section } from '../gallery/sheet.tsx'
import { ErrorBoundary, FrameWithTitleBar, FramelessTitleBar } from '../widgets/screen/screen.ts'
import { Stage } from '../widgets/stage.tsx'
import { standInWindow } from '../widgets/stand-in-window.ts'
import { EmptyNamespacePage, NoNetworkContent, UserFailed, UserNotFound } from './frame/whole-page-states.tsx'
import { OnboardingFailed } from '../onboarding/onboarding-failed.tsx'
import type { HubUpdate } from './self-update/hub-update.ts'
import { SelfUpdateScreen } from './self-update/self-update-screen.tsx'
import { LoginScreen } from './sign-in/login.tsx'
import type { LoginState } from './sign-in/use-login.ts'

window.hubShell ??= standInWindow().shell

const nothing = () => {}
const buttons = { onMinimizeToTray: nothing, onMinimize: nothing, onClose: nothing }

const idle: HubUpdate = { phase: 'unknown', version: null, fraction: null, error: null }
const updates: Record<string, HubUpdate> = {
  Loading: idle,
  Checking: { ...idle, phase: 'checking' },
  'Downloading, size unknown': { ...idle, phase: 'downloading' },
  Downloading: { ...idle, phase: 'downloading', fraction: 0.63 },
  Failed: { ...idle, error: CheckUpdateNetworkError.make(null) },
}

const refusal = (code: number, detail: string): LoginState => ({
  phase: 'failed',
  error: FetchErrorWithResponse.make({ code, url: '', detail }),
  repeat: nothing,
})
const logins: Record<string, LoginState> = {
  'Before the login': { phase: 'idle' },
  'In the browser': { phase: 'acquiringCode' },
  'Back from the browser': { phase: 'acquiringToken' },
  'Signed in': { phase: 'signedIn' },
  'The login has expired': refusal(400, '{"error":"invalid_grant"}'),
  'The backend is down': refusal(503, 'Service Unavailable'),
  'No network': {
    phase: 'failed',
    error: FetchErrorNetwork.make({ detail: 'Failed to fetch' }),
    repeat: nothing,
  },
}

function Crashing(): ReactNode {
  throw new Error('The page cannot be drawn')
}

const failure = FetchErrorWithResponse.make({ code: 503, url: '', detail: 'Service Unavailable' })
const refused = FetchErrorWithResponse.make({ code: 401, url: '', detail: '' })
const wholePages: Record<string, ReactNode> = {
  'No studio': <EmptyNamespacePage />,
  'No network': <NoNetworkContent />,
  'No record of the member': <UserNotFound />,
  'The record cannot be read': <UserFailed failure={failure} isTrying={false} />,
  'The sign-in service is down': <UserFailed failure={refused} isTrying={false} />,
  'The first steps cannot be read': <OnboardingFailed failure={failure} />,
  'The page has crashed': (
    <ErrorBoundary version="1.11.0">
      <Crashing />
    </ErrorBoundary>
  ),
}

/** Frames are made to fill the window. Here they fill a stage. */
const Framed = ({ width, height, children }: { width: number; height: number; children: ReactNode }) => (
  <Stage width={width} height={height}>
    {() => (
      <div style={{ position: 'absolute', inset: 0 }} className="framed">
        <style>{'.framed > div { height: 100% }'}</style>
        {children}
      </div>
    )}
  </Stage>
)

export default function BeforeThePages() {
  const appVars = { vars: { NIMBREL_BASE_URL: 'https://studio.test' } } as AppVars
  return (
    <AppVarsContext value={appVars}>
      <Section title="Self-update">
        <Row>
          {Object.entries(updates).map(([name, update]) => (
            <Example key={name} name={name}>
              <Framed width={600} height={360}>
                <FramelessTitleBar titleBarProps={buttons}>
                  <SelfUpdateScreen update={update} onTryAgain={nothing} onSkipUpdate={nothing} />
                </FramelessTitleBar>
              </Framed>
            </Example>
          ))}
        </Row>
      </Section>
      <Section title="Sign-in">
        {Object.entries(logins).map(([name, state]) => (
          <Example key={name} name={name}>
            <Framed width={1100} height={600}>
              <FrameWithTitleBar version="1.11.0">
                <LoginScreen state={state} onStart={nothing} />
              </FrameWithTitleBar>
            </Framed>
          </Example>
        ))}
      </Section>
      <Section title="Messages instead of the pages">
        <Row>
          {Object.entries(wholePages).map(([name, page]) => (
            <Example key={name} name={name}>
              <Framed width={600} height={360}>
                {page}
              </Framed>
            </Example>
          ))}
        </Row>
      </Section>
    </AppVarsContext>
  )
}

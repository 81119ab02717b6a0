import type { CSSProperties, ReactNode } from 'react'

import type { AppVars } from '../../../../shared/frame/app-vars.ts'
import { FetchErrorNetwork, FetchErrorWithResponse } from '../../../../shared/request/failures.ts'
import { AppVarsContext } from '../../../foundation/bridge/app-vars.ts'
import { Example, Row, Section } from '../../../gallery/sheet.tsx'
import { EmptyDataIcon } from '../../../icons/app/app-icons.ts'
import { Button } from '../../corelib/button.tsx'
import { CommonError } from '../../corelib/messages/common-error.tsx'
import { Stage } from '../../stage.tsx'
import { standInWindow } from '../../stand-in-window.ts'
import { ErrorBoundary } from '../messages/error-boundary.tsx'
import { ErrorNoDataSection } from '../messages/error-content.tsx'
import { FramelessTitleBar, FrameWithTitleBar, PreviewSign } from './frame.tsx'
import { KelvoLogoWithTag } from './kelvo-logo-with-tag.tsx'

// Runs while the module loads, so the shell exists before the title bar's buttons render and use
// the window. A shell that is already set is kept.
window.hubShell ??= standInWindow().shell

/**
 * FramelessTitleBar shows a button only where it has a handler, so an empty function is enough to
 * make the button appear.
 */
const nothing = () => {}
const wide: CSSProperties = { width: 136 }
const square: CSSProperties = { width: 40 }

/** Frames fill the window, which is a stage here. */
const Framed = ({ children, height = 200 }: { children: ReactNode; height?: number }) => (
  <Stage height={height}>
    {() => (
      <div style={{ position: 'absolute', inset: 0 }} className="framed">
        <style>{'.framed > div:not([role]) { height: 100% }'}</style>
        {children}
      </div>
    )}
  </Stage>
)

/**
 * Overrides the app variables for one logo, because its tag depends on the backend address. The
 * cast is needed since the object holds a single variable; any other would read as undefined below
 * this provider.
 */
const withBackend = (address: string, logo: ReactNode) => (
  <AppVarsContext value={{ vars: { NIMBREL_BASE_URL: address } } as AppVars}>{logo}</AppVarsContext>
)

const missing = FetchErrorWithResponse.make({ code: 404, url: '' })

/**
 * Throws while rendering, because an error boundary catches errors from rendering but not from
 * event handlers. The declared return type lets it be used as an element although it does not
 * return.
 */
function Broken(): ReactNode {
  throw new Error('This part of the gallery fails on purpose.')
}

export default function FramePage() {
  return (
    <>
      <Section title="Frame" note="The frameless window’s own title bar.">
        <Framed>
          <FrameWithTitleBar version="1.11.0">
            <p style={{ padding: 24 }}>The page</p>
          </FrameWithTitleBar>
        </Framed>
        <Framed>
          <FramelessTitleBar
            titleBarProps={{ onMinimize: nothing, onMinimizeToTray: nothing, onClose: nothing }}
          >
            <p style={{ padding: 24 }}>A window of a fixed size, while its preview build is marked</p>
          </FramelessTitleBar>
          <PreviewSign />
        </Framed>
      </Section>
      <Section title="Logo">
        <Row>
          {[
            'https://backend.kelvo.example',
            'https://develop.kelvo.example',
            'https://staging.kelvo.example',
          ].map((address) => (
            <Example key={address} name={new URL(address).host.split('.')[0]!}>
              <div style={{ display: 'flex', alignItems: 'center', gap: 56, height: 64 }}>
                <div style={wide}>{withBackend(address, <KelvoLogoWithTag />)}</div>
                <div style={square}>{withBackend(address, <KelvoLogoWithTag isSquare />)}</div>
              </div>
            </Example>
          ))}
        </Row>
      </Section>
      <Section title="Failures" note="What failed, and a way on where there is one.">
        <div style={{ display: 'grid', gridTemplateColumns: 'repeat(3, 1fr)', alignItems: 'start' }}>
          <CommonError
            error={FetchErrorNetwork.make({})}
            handler={
              <Button buttonVariant="secondary" buttonSize="small">
                Refresh
              </Button>
            }
          />
          <CommonError error={missing} label="Crash Log" />
          <ErrorNoDataSection
            errorImage={<EmptyDataIcon />}
            errorTitle="No versions"
            errorMessage="Versions you create will appear here"
          />
        </div>
        <CommonError
          error={missing}
          label="Crash Log"
          onlyMessage
          handler={<Button buttonVariant="link">Retry</Button>}
        />
        <Framed height={520}>
          <ErrorBoundary version="1.11.0">
            <Broken />
          </ErrorBoundary>
        </Framed>
        <Framed>
          <ErrorBoundary version="1.11.0" isLoading>
            <Broken />
          </ErrorBoundary>
        </Framed>
      </Section>
    </>
  )
}

import { useEffect, useState } from 'react'
import type { ReactNode } from 'react'

import { systemClock } from '../../../shared/core/clock.ts'
import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { useMainValue } from '../../foundation/bridge/use-main-value.ts'
import { fileLogger, reportTo } from '../../foundation/logging/page-logger.ts'
import { ActionAppProxy, selfUpdaterProxy } from '../../foundation/proxies/proxies.ts'
import {
  AppStateContainer,
  useAppSettings,
  useAppState,
  useAppStateContainer,
  WindowModeShell,
} from '../../foundation/state/state.ts'
import type { WindowMode } from '../../foundation/state/state.ts'
import { FramelessTitleBar } from '../../widgets/screen/screen.ts'
import type { HubUpdate } from './hub-update.ts'
import { SelfUpdateScreen } from './self-update-screen.tsx'
import { useSelfUpdateWorker } from './self-update-worker.ts'

const WINDOW: WindowMode = {
  setResizable: false,
  setMinimumSize: { width: 600, height: 360 },
  setSize: { width: 600, height: 360 },
  onApply: (window) => void window.center(),
}

/** Installs the newest release at every start, before the hub's pages open. */
export function SelfUpdateGate({ children }: { children: ReactNode }) {
  const { app, ui } = useAppState()
  if (app.selfUpdateDone) return children
  return (
    <WindowModeShell value={WINDOW}>
      <FramelessTitleBar titleBarProps={ui.frame ?? undefined}>
        <SelfUpdate />
      </FramelessTitleBar>
    </WindowModeShell>
  )
}

/** Long enough for a network that becomes available only after the hub has started. */
const PATIENCE_MS = 120_000

type Step = 'wait' | 'check' | 'pass' | 'install'

/** `isSkipped` is null until it is known whether this start skips the update. */
export function chooseStep({ phase, error }: HubUpdate, isSkipped: boolean | null, isLate = false): Step {
  if (phase === 'unsupported' || isSkipped) return 'pass'
  // After an error the member can decide. If they don't, the hub opens anyway, since it may have to download builds
  // overnight.
  if (error) return isLate ? 'pass' : 'wait'
  if (isSkipped === null) return 'wait'
  if (phase === 'unchecked') return 'check'
  if (phase === 'upToDate') return 'pass'
  return phase === 'downloaded' ? 'install' : 'wait'
}

/** Whether this start skips the update. Null until that is known. */
function useSkipRule(): boolean | null {
  const [isBusy] = useMainValue(ActionAppProxy.isBusy)
  const { DIRECTIVE_SKIP_UPDATE } = useAppVars().vars
  const settings = useAppSettings()
  const enableHubAutoUpdate = settings?.enableHubAutoUpdate
  const isSkipped = DIRECTIVE_SKIP_UPDATE || (settings && !settings.enableHubAutoUpdate)
  useEffect(() => {
    if (!isSkipped) return
    const message = { DIRECTIVE_SKIP_UPDATE, enableHubAutoUpdate }
    fileLogger({ scope: 'SelfUpdate / skipUpdate', message })
  }, [isSkipped, DIRECTIVE_SKIP_UPDATE, enableHubAutoUpdate])
  // When the page reloads, the hub may be busy with an upload, for example, which an update would interrupt.
  if (isSkipped || isBusy) return true
  return isSkipped === null || isBusy === null ? null : false
}

function SelfUpdate() {
  const container = useAppStateContainer()
  const update = useSelfUpdateWorker()
  const [isLate, setIsLate] = useState(false)
  useEffect(() => systemClock.after(PATIENCE_MS, () => setIsLate(true)), [])
  const step = chooseStep(update, useSkipRule(), isLate)

  useEffect(() => {
    if (step === 'pass') void AppStateContainer.markSelfUpdateAsDone(container)
    if (step === 'check') selfUpdaterProxy.checkForUpdate().catch(reportTo('[selfUpdate] / check'))
    // The hub quits, and the installer starts it again.
    if (step === 'install') selfUpdaterProxy.quitAndInstall().catch(reportTo('[selfUpdate] / install'))
  }, [step, container])

  return (
    <SelfUpdateScreen
      update={update}
      onTryAgain={() => void selfUpdaterProxy.relaunchApp()}
      onSkipUpdate={() => void AppStateContainer.markSelfUpdateAsDone(container)}
    />
  )
}

/** What support hears of builds that go, or should have gone. */
import type { ControlReference } from '../../../shared/installers/control-reference.ts'
import { fileLogger, toReadableJson } from '../../foundation/logging/page-logger.ts'
import { ControlBindingProxy } from '../../foundation/proxies/proxies.ts'
import type { Diagnostic } from './diagnostics.ts'
import { isFailure } from './moves.ts'
import type { MoveEnd, RemovalFailure } from './moves.ts'
import { logFailure } from './reports.ts'

export interface Uninstall {
  controlReference: ControlReference
  /** The studio's order to remove the build. */
  remoteUninstallHistoryData?: unknown
}

export function makeRemovalReports(sendDiagnostic: (diagnostic: Diagnostic) => Promise<unknown>) {
  /** The engine tries again every ten seconds, and tells once. */
  const told = new Set<string>()

  const send = (diagnostic: Diagnostic) =>
    void sendDiagnostic({ withTracert: false, ...diagnostic }).catch((error: unknown) =>
      logFailure('sendDiagnostic', { outputName: diagnostic.outputName, error }),
    )

  async function sendFailure(outputName: string, { controlId, error }: RemovalFailure): Promise<void> {
    const binding = await ControlBindingProxy.getByControlId(controlId)
    const base = binding?.criteria['base'] as { type?: string } | undefined
    const withSmartBuildLog = base?.type === 'smartbuild'
    send({ outputName, controlId, withSmartBuildLog, additionalData: toReadableJson(error) })
  }

  return {
    /** Of the build that an update has replaced. */
    async reportLeftover(failure: RemovalFailure): Promise<void> {
      if (told.has(failure.controlId)) return
      told.add(failure.controlId)
      logFailure('Check build usability / uninstall', failure)
      await sendFailure('uninstallError', failure)
    },

    async reportUninstall(
      { controlReference: actionFrom, remoteUninstallHistoryData }: Uninstall,
      ends: readonly MoveEnd[],
    ): Promise<void> {
      const isRemote = remoteUninstallHistoryData !== undefined
      const scope = isRemote ? '[RemoteUninstall] / uninstall' : '[ActionApi] / runUninstall / uninstall'
      const order = { actionFrom, remoteUninstallData: remoteUninstallHistoryData }
      const failure = ends.find(isFailure)
      if (failure) {
        const message = { info: 'Uninstall failed', ...order, error: failure.error }
        fileLogger({ scope: `${scope} failed`, type: 'error', message })
        await sendFailure(isRemote ? 'remoteUninstallFailed' : 'runInstallFailed', failure)
      } else if (ends.every((end) => end === 'done')) {
        fileLogger({ scope: `${scope} success`, message: { info: 'Uninstall success', ...order } })
        if (isRemote) send({ outputName: 'remoteUninstallSuccess' })
      }
    },
  }
}

/** Reports to support about builds that were removed, or that could not be removed. */
import { fileLogger, toReadableJson } from '../../foundation/logging/page-logger.ts'
import { controlBindingProxy } from '../../foundation/proxies/proxies.ts'
import type { EngineDiagnostic } from './diagnostics.ts'
import { recall, remember } from './memory.ts'
import type { MoveEnd, Uninstall } from './removals.ts'
import { logFailure } from './reports.ts'

export type RemovalReports = ReturnType<typeof makeRemovalReports>

export function makeRemovalReports(sendDiagnostic: (diagnostic: EngineDiagnostic) => Promise<unknown>) {
  const send = (diagnostic: EngineDiagnostic) =>
    void sendDiagnostic({ withTracert: false, ...diagnostic }).catch((error: unknown) =>
      logFailure('sendDiagnostic', { outputName: diagnostic.outputName, error }),
    )

  async function sendFailure(outputName: string, { controlId, error }: MoveEnd): Promise<void> {
    const binding = await controlBindingProxy.getByControlId(controlId)
    const base = binding?.criteria['base'] as { type?: string } | undefined
    const withSmartBuildLog = base?.type === 'smartbuild'
    send({ outputName, controlId, withSmartBuildLog, additionalData: toReadableJson(error) })
  }

  return {
    /** For the old build after an update. */
    async reportLeftover(failure: MoveEnd): Promise<void> {
      if (recall(failure.controlId).isFailureTold) return
      remember(failure.controlId, { isFailureTold: true })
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
      const failure = ends.find(({ is }) => is === 'failed')
      if (failure) {
        const message = { info: 'Uninstall failed', ...order, error: failure.error }
        fileLogger({ scope: `${scope} failed`, type: 'error', message })
        await sendFailure(isRemote ? 'remoteUninstallFailed' : 'runInstallFailed', failure)
      } else if (ends.every(({ is }) => is === 'done')) {
        fileLogger({ scope: `${scope} success`, message: { info: 'Uninstall success', ...order } })
        if (isRemote) send({ outputName: 'remoteUninstallSuccess' })
      }
    },
  }
}

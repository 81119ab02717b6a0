/** Writes a text file for each diagnostic session, and describes the machine. */
import { DiagnosticLogChannels } from '../../../shared/frame/diagnostic-log.ts'
import type { PassiveDiagnostic } from '../../../shared/frame/diagnostic-log.ts'
import type { MainBridge } from '../../bridge/bridge.ts'
import { runSystemTool } from '../../processes/console-text.ts'
import type { Machine } from '../hub.ts'
import { FileLogger, makeTimeString } from '../logs/logs.ts'

export interface DiagnosticLog {
  /** Resolves to false when the file cannot be opened. The previous session then stays the current one. */
  initiateLog(sessionId: string): Promise<boolean>
  getCurrentDSID(): string | null
  writeLog(note: string): void
  getPassiveDiagnostic(): Promise<PassiveDiagnostic>
}

interface DiagnosticLogOptions {
  machine: Pick<Machine, 'clock' | 'env' | 'platform'>
  logFileFolderPath: string
}

const HARDWARE_REPORTS: Partial<Record<Machine['platform'], string>> = {
  win32: 'systeminfo',
  darwin: 'system_profiler',
  linux: 'lscpu',
}

export function makeDiagnosticLog({ machine, logFileFolderPath }: DiagnosticLogOptions): DiagnosticLog {
  const { clock, env, platform } = machine
  let current: { id: string; logger: FileLogger } | null = null

  function writeLog(note: string): void {
    current?.logger.console.log(`[${makeTimeString(clock.now())}]: ${note}`)
  }

  async function describeHardware(): Promise<string> {
    const report = await runSystemTool(HARDWARE_REPORTS[platform] ?? 'uname', [], { env, platform })
    if (report._tag === 'Right') return report.right.trim()
    const { message } = report.left
    writeLog(message)
    return message
  }

  return {
    async initiateLog(sessionId) {
      const opened = await FileLogger.make({ dir: logFileFolderPath, fileName: sessionId, clock })
      if (opened._tag === 'Left') return false
      const previous = current
      current = { id: sessionId, logger: opened.right }
      await previous?.logger.close()
      return true
    },
    getCurrentDSID: () => current?.id ?? null,
    writeLog,
    getPassiveDiagnostic: async () => ({
      hardware_data: { systeminfo: await describeHardware() },
      operating_system_data: {},
      browser_data: {},
    }),
  }
}

export function makeDiagnosticLogMainIpc(bridge: MainBridge, options: DiagnosticLogOptions): DiagnosticLog {
  const log = makeDiagnosticLog(options)
  bridge.bindEndpoints(DiagnosticLogChannels, {
    initiateLog: log.initiateLog,
    getCurrentDSID: log.getCurrentDSID,
    writeLog(note) {
      log.writeLog(note)
      return null
    },
    getPassiveDiagnostic: log.getPassiveDiagnostic,
  })
  return log
}

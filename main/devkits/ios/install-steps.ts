import { anyRecord, decodeJson } from '../../../shared/core/codec.ts'
import { makeInstallProgress } from '../../../shared/devkits/installer.ts'
import type { InstallProgress } from '../../../shared/devkits/installer.ts'
import {
  IosFindIpaAmbiguous,
  IosFindIpaMissing,
  IosInstallUnknownError,
} from '../../../shared/devkits/ios/records.ts'
import type { IosInstallCommand } from '../../../shared/devkits/ios/records.ts'
import { getCurrentTimestamp } from '../../../shared/text/local-time.ts'
import { findPackage } from '../installer/find-package.ts'
import type { InstallSteps } from '../installer/install-steps.ts'
import { openOperationLog } from '../tools/operation-log.ts'
import type { OperationLogs } from '../tools/operation-log.ts'

/** The installer reports its progress in lines of JSON, between lines of plain text. */
export function readIosProgress(piece: string): InstallProgress {
  const newest = piece.trim().split('\n').at(-1)!
  return makeInstallProgress(Number(decodeJson(anyRecord, newest)?.['progress']))
}

export const iosInstallSteps = (
  installer: string,
  logs: OperationLogs,
): InstallSteps<IosInstallCommand, InstallProgress> => ({
  label: 'IosInstallationRunner',
  installError: IosInstallUnknownError,
  errorLogField: 'adbLog',
  findPackage: ({ appPath }) =>
    findPackage(appPath, {
      extensions: ['.ipa'],
      filesOnly: false,
      missing: () => IosFindIpaMissing.make(null),
      ambiguous: () => IosFindIpaAmbiguous.make(null),
      unreadable: IosInstallUnknownError.make,
    }),
  callTool: ({ command, file }) => ({ tool: installer, args: ['install', file, '--udid', command.deviceId] }),
  readOutput({ command, file, tell }) {
    const log = openOperationLog(logs)
    const write = (text: string) => log.write(`${getCurrentTimestamp(logs.clock.now())} ${text.trimEnd()}`)
    write(`$ ${installer} install ${file} --udid ${command.deviceId}`)
    return {
      onOutput(piece) {
        write(piece)
        tell(readIosProgress(piece))
      },
      onError: write,
      end: log.close,
    }
  },
})

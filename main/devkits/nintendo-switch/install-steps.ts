import { makeInstallProgress } from '../../../shared/devkits/installer.ts'
import type { InstallProgress } from '../../../shared/devkits/installer.ts'
import {
  NintendoSwitchFindNspAmbiguous,
  NintendoSwitchFindNspMissing,
  NintendoSwitchInstallUnknownError,
} from '../../../shared/devkits/nintendo-switch/records.ts'
import type { NintendoSwitchInstallCommand } from '../../../shared/devkits/nintendo-switch/records.ts'
import { findPackage } from '../installer/find-package.ts'
import type { InstallSteps } from '../installer/install-steps.ts'

/** The tool reports how much has arrived in lines such as "512 / 2048". */
export function readSwitchProgress(piece: string): InstallProgress {
  const newest = piece.split('\n').findLast((line) => line.includes(' / '))
  const [done, all] = newest?.split(' / ') ?? []
  return makeInstallProgress((Number(done) / Number(all)) * 100)
}

export const nintendoSwitchInstallSteps = (
  tool: string,
): InstallSteps<NintendoSwitchInstallCommand, InstallProgress> => ({
  label: 'NintendoSwitchInstallationRunner',
  installError: NintendoSwitchInstallUnknownError,
  errorLogField: 'adbLog',
  findPackage: ({ appPath }) =>
    findPackage(appPath, {
      extensions: ['.nsp'],
      filesOnly: false,
      missing: () => NintendoSwitchFindNspMissing.make(null),
      ambiguous: () => NintendoSwitchFindNspAmbiguous.make(null),
      unreadable: NintendoSwitchInstallUnknownError.make,
    }),
  callTool: ({ command: { ipAddress, launchArgument = '' }, file }) => ({
    tool,
    // The tool requires this argument even if the game gets none.
    args: ['install-application', '-t', ipAddress, file, launchArgument, '--', '--force'],
  }),
  readOutput: ({ tell }) => ({ onOutput: (piece) => tell(readSwitchProgress(piece)) }),
})

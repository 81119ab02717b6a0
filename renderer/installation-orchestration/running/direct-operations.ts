/**
 * What is done with a build where it stands. None of it changes who uses the build, so it needs neither a queue nor a
 * note: the installers refuse what cannot be done now.
 */
import type { Diagnostic, EngineMember } from '../engine/diagnostics.ts'
import type { ActionAPI } from '../engine/engine.ts'
import { goOn } from '../engine/installers.ts'
import type { BuildBinding } from '../installed/mirrors.ts'
import { repairBuild, verifyBuild } from './check-builds.ts'
import type { RepairRequest } from './check-builds.ts'
import { pauseBuild } from './pause.ts'
import { playBuild } from './play.ts'
import type { PlayRequest } from './play.ts'
import { renameFolder } from './rename-folder.ts'

export interface OfBuild {
  binding: BuildBinding
}

interface Surroundings extends Pick<ActionAPI, 'beginInstall'> {
  getMember(): EngineMember
  sendDiagnostic(diagnostic: Diagnostic): Promise<unknown>
}

export function makeDirectOperations({ getMember, beginInstall, sendDiagnostic }: Surroundings) {
  return {
    sendDiagnostic,
    doPause: pauseBuild,
    /** Gives the build that goes on, with its folder. */
    doResume({ binding }: OfBuild) {
      beginInstall(binding.controlId)
      return goOn(binding)
    },
    doExecute: (request: PlayRequest) => playBuild(request, getMember(), sendDiagnostic),
    doVerify: (request: OfBuild) => verifyBuild(request, getMember()),
    doRepair(request: RepairRequest) {
      beginInstall(request.binding.controlId)
      return repairBuild(request, getMember())
    },
    doRenameFolder: renameFolder,
  }
}

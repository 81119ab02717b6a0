import { makeInstallProgress } from '../../../shared/devkits/installer.ts'
import type { InstallProgress } from '../../../shared/devkits/installer.ts'

/** The tool first draws a scale of this many signs, and then as many below it while the build arrives. */
const SCALE_SIGNS = 51

/** Reads the install tool's bar piece by piece. */
export function makeProgressReader(): (piece: string) => InstallProgress {
  let signs = 0
  return (piece) => {
    signs += piece.split('=').length - 1
    return makeInstallProgress((Math.max(0, signs - SCALE_SIGNS) / SCALE_SIGNS) * 100)
  }
}

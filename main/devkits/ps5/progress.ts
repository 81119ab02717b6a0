import { makeInstallProgress } from '../../../shared/devkits/installer.ts'
import type { InstallProgress } from '../../../shared/devkits/installer.ts'

/** The tool first draws a scale of this length, and then a progress bar below it that grows to the same length. */
const SCALE_SIGNS = 51

/** Reads the progress bar of the install tool. */
export function makeProgressReader(): (piece: string) => InstallProgress {
  let signs = 0
  return (piece) => {
    signs += piece.split('=').length - 1
    return makeInstallProgress((Math.max(0, signs - SCALE_SIGNS) / SCALE_SIGNS) * 100)
  }
}

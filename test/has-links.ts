import { lstatSync, mkdtempSync, rmSync, symlinkSync } from 'node:fs'
import os from 'node:os'
import path from 'node:path'

/** On Windows, only administrators and developers can create links. */
export const hasLinks = canLink()

function canLink(): boolean {
  const folder = mkdtempSync(path.join(os.tmpdir(), 'links-'))
  try {
    symlinkSync(folder, path.join(folder, 'link'))
    return lstatSync(path.join(folder, 'link')).isSymbolicLink()
  } catch {
    return false
  } finally {
    rmSync(folder, { recursive: true })
  }
}

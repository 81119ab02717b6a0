import { existsSync, statSync } from 'node:fs'
import { mkdir, mkdtemp, rm, symlink } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { onTestFinished } from 'vitest'

import { hasLinks } from './has-links.ts'

const OTHER_DRIVE = '/dev/shm'

export const hasOtherDrive =
  hasLinks && existsSync(OTHER_DRIVE) && statSync(OTHER_DRIVE).dev !== statSync(tmpdir()).dev

/** Returns a function that disconnects the drive. Like many real drives, it then leaves an empty folder behind. */
export async function mountOtherDrive(mountPoint: string): Promise<() => Promise<unknown>> {
  const drive = await mkdtemp(path.join(OTHER_DRIVE, 'drive-'))
  onTestFinished(() => rm(drive, { recursive: true }))
  await symlink(drive, mountPoint)
  return async () => {
    await rm(mountPoint)
    await mkdir(mountPoint)
  }
}

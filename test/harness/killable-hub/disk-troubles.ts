/**
 * Intercepts all changes that this process makes on the disk. It can kill the process right before a certain change,
 * so that a test can reach every moment between two changes. It can also make changes fail, as on a full disk.
 */
import { existsSync } from 'node:fs'
import { mkdtemp, open, rm } from 'node:fs/promises'
import { createRequire, syncBuiltinESMExports } from 'node:module'
import os from 'node:os'
import path from 'node:path'

import type { Death, Refusals } from './messages.ts'

type Work = (this: object, ...args: unknown[]) => Promise<unknown>
type Holder = Record<string, Work>

const CHANGES = ['mkdir', 'rename', 'rm', 'rmdir', 'unlink', 'writeFile', 'truncate', 'link', 'symlink']
const CHANGES_OF_OPEN_FILES = ['write', 'writev', 'writeFile', 'truncate']
const REMOVALS: ReadonlySet<string> = new Set(['rm', 'rmdir', 'unlink'])

export interface DiskTroubles {
  plan(death: Death | null): void
  refuse(refusals: Refusals): void
}

export async function prepareDiskTroubles(): Promise<DiskTroubles> {
  let death: Death | null = null
  let refusals: Refusals = { folder: '', changes: 0, code: '' }
  const openFiles = new WeakMap<object, unknown>()

  function watchChanges(holder: Holder, names: readonly string[]): void {
    for (const name of names) {
      const work = holder[name]!
      holder[name] = function (...args) {
        const place = String(openFiles.get(this) ?? args[0])
        countDown(`${place} ${name}`)
        return isRefusing(name) && isRefused(place) ? Promise.reject(makeRefusal()) : work.apply(this, args)
      }
    }
  }

  /** On a full disk, files can still be deleted. */
  const isRefusing = (name: string) => (refusals.code === 'ENOSPC' ? !REMOVALS.has(name) : name !== 'rmdir')

  const makeRefusal = () => Object.assign(new Error(`${refusals.code} requested by the test`), refusals)

  function countDown(change: string): void {
    if (!death || !new RegExp(death.like ?? '').test(change)) return
    if (death.afterChanges <= 0) process.kill(process.pid, 'SIGKILL')
    death.afterChanges -= 1
  }

  function isRefused(place: string): boolean {
    if (refusals.changes <= 0 || !place.startsWith(refusals.folder)) return false
    refusals.changes -= 1
    return true
  }

  const files = createRequire(import.meta.url)('node:fs/promises') as Holder
  const openFile = files['open']!
  files['open'] = async function (...args) {
    const place = String(args[0])
    // A file that another program has locked cannot even be opened for writing.
    const isForChange = args[1] === (existsSync(place) ? 'r+' : 'wx')
    if (refusals.code === 'EBUSY' && isForChange && isRefused(place)) throw makeRefusal()
    const handle = (await openFile.apply(this, args)) as object
    openFiles.set(handle, args[0])
    return handle
  }
  watchChanges(files, CHANGES)
  watchChanges(await prototypeOfOpenFiles(), CHANGES_OF_OPEN_FILES)
  // Also replaces the functions in modules that have imported them by name.
  syncBuiltinESMExports()
  return {
    plan: (planned) => void (death = planned && { ...planned }),
    refuse: (asked) => void (refusals = { ...asked }),
  }
}

async function prototypeOfOpenFiles(): Promise<Holder> {
  const folder = await mkdtemp(path.join(os.tmpdir(), 'open-file-'))
  const handle = await open(path.join(folder, 'file'), 'w')
  await handle.close()
  await rm(folder, { recursive: true })
  return Object.getPrototypeOf(handle) as Holder
}

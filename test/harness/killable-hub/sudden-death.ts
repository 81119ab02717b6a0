/**
 * Ends this process without warning just before it changes a file or folder, so that a test reaches every moment
 * between two changes, however short it is.
 */
import { mkdtemp, open, rm } from 'node:fs/promises'
import { createRequire, syncBuiltinESMExports } from 'node:module'
import os from 'node:os'
import path from 'node:path'

type Work = (this: unknown, ...args: unknown[]) => unknown
type Holder = Record<string, Work>

const CHANGES = ['mkdir', 'rename', 'rm', 'rmdir', 'unlink', 'writeFile', 'truncate', 'link', 'symlink']
const CHANGES_OF_OPEN_FILES = ['write', 'writev', 'writeFile', 'truncate']

/** Returns what sets the number of changes that are still made. */
export async function prepareSuddenDeath(): Promise<(changes: number) => void> {
  let changesLeft = Infinity
  const countCalls = (holder: Holder, names: readonly string[]) => {
    for (const name of names) {
      const work = holder[name]!
      holder[name] = function (...args) {
        if (changesLeft <= 0) process.kill(process.pid, 'SIGKILL')
        changesLeft -= 1
        return work.apply(this, args)
      }
    }
  }
  countCalls(createRequire(import.meta.url)('node:fs/promises') as Holder, CHANGES)
  countCalls(await prototypeOfOpenFiles(), CHANGES_OF_OPEN_FILES)
  // Modules that have imported the functions by name get the counting ones too.
  syncBuiltinESMExports()
  return (changes) => {
    changesLeft = changes
  }
}

async function prototypeOfOpenFiles(): Promise<Holder> {
  const folder = await mkdtemp(path.join(os.tmpdir(), 'open-file-'))
  const handle = await open(path.join(folder, 'file'), 'w')
  await handle.close()
  await rm(folder, { recursive: true })
  return Object.getPrototypeOf(handle) as Holder
}

import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdir, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { expect, onTestFinished, test } from 'vitest'

import { manualClock } from '../../test/clock.ts'
import { filesAndFoldersIn } from '../../test/files-in.ts'
import { isWindows } from '../../test/test-platform.ts'
import { removePatiently } from './remove-patiently.ts'

// Only Windows refuses to delete a folder that a program is using.
test.runIf(isWindows)(
  'a file held deep inside a folder is retried only as often as the folder itself',
  async () => {
    const folder = await mkdtemp(path.join(tmpdir(), 'remove-'))
    const held = path.join(folder, 'Game/Content/Paks/Night')
    await mkdir(held, { recursive: true })
    await mkdir(path.join(folder, 'Engine'))
    const holder = spawn(process.execPath, ['-e', 'console.log(1); setInterval(() => {}, 1000)'], {
      cwd: held,
    })
    await once(holder.stdout, 'data')
    onTestFinished(async () => {
      holder.kill()
      await once(holder, 'close')
      await rm(folder, { recursive: true, maxRetries: 5 })
    })
    const clock = manualClock()
    let end: unknown = null
    const removing = removePatiently(folder, { clock }).catch((error: unknown) => (end = error))
    for (let retry = 1; retry <= 3; retry++) {
      await expect.poll(clock.pending).toBe(1)
      await clock.advance(3000)
    }
    await removing
    expect(end).toMatchObject({ code: 'EBUSY' })
    expect((await filesAndFoldersIn(folder)).at(-1)).toBe('Game/Content/Paks/Night')
  },
)

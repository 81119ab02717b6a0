import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'

import { expect, onTestFinished, test } from 'vitest'

import { isRight } from '../../../shared/core/result.ts'
import { makeChecksums } from './checksums.ts'

test('finished files are checked without waiting for large files that are still being downloaded', async () => {
  const folder = await mkdtemp(path.join(os.tmpdir(), 'checksums-'))
  const file = path.join(folder, 'part')
  await writeFile(file, 'the first bytes')
  const checksums = makeChecksums({ workers: 8 })
  onTestFinished(async () => {
    await checksums.close()
    await rm(folder, { recursive: true })
  })
  const { signal } = new AbortController()
  const coming = [1, 2].map(() => checksums.follow(file, { lengthBytes: 1000, signal }))
  expect(coming).not.toContain(null)
  expect(isRight(await checksums.flush(file))).toBe(true)
  expect(isRight(await checksums.digest(file))).toBe(true)
})

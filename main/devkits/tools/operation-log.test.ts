/*
 * Checks that logs opened at the same clock time end up in separate files, each with its own text.
 */
import { mkdtemp, readdir, readFile, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { expect, test } from 'vitest'

import { manualClock } from '../../../test/clock.ts'
import { openOperationLog } from './operation-log.ts'

test('operations that start at the same moment get separate logs', async () => {
  const folder = await mkdtemp(path.join(tmpdir(), 'operation-logs-'))
  // The clock stands still during the test, so all three names get the same time and differ only
  // in the counter: nothing, then 1, then 2.
  const logs = { folder, prefix: 'SwitchLog_', clock: manualClock() }
  const texts = ['one', 'two', 'three']
  await Promise.all(
    texts.map((text) => {
      const log = openOperationLog(logs)
      log.write(text)
      return log.close()
    }),
  )
  const names = (await readdir(folder)).toSorted()
  const contents = await Promise.all(names.map((name) => readFile(path.join(folder, name), 'utf8')))
  // Both sides are sorted because which file holds which text does not matter here.
  expect(contents.map((content) => content.trim()).toSorted()).toEqual(texts.toSorted())
  await rm(folder, { recursive: true })
})

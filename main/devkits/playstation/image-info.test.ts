import { existsSync } from 'node:fs'
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { left, right } from '../../../shared/core/result.ts'
import { manualClock } from '../../../test/clock.ts'
import { openDesk } from '../../../test/tools/devkits/desk.ts'
import { placeProsperoSDK } from '../../../test/tools/playstation/place-playstation-sdk.ts'
import { makeProsperoSDK } from '../ps5/prospero-sdk.ts'

let folder: string
beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'image-info-'))
  await placeProsperoSDK({ sdkDir: folder, home: folder })
})
afterEach(() => rm(folder, { recursive: true, force: true, maxRetries: 5 }))

test('a package is read once, and again when another build has replaced it', async () => {
  const desk = await openDesk(folder)
  const file = path.join(folder, 'Comet.pkg')
  const { imageInfo } = makeProsperoSDK(folder)
  for (const content of ['a game', 'a game with more levels']) {
    await writeFile(file, content)
    for (const _ of ['first', 'second']) await imageInfo(file)
  }
  expect(await desk.runs()).toHaveLength(2)
})

test('a tool that hangs is ended after a minute, and the next request starts it again', async () => {
  const desk = await openDesk(folder)
  const file = path.join(folder, 'Comet.pkg')
  await writeFile(file, 'a game')
  const pidFile = path.join(folder, 'pid')
  await desk.order({ command: 'pub-cmd', pidFile, end: 'hangs' })
  const clock = manualClock()
  const { imageInfo } = makeProsperoSDK(folder, { clock })
  const cards = [imageInfo(file), imageInfo(file)]
  await expect.poll(() => existsSync(pidFile)).toBe(true)
  await clock.advance(60_000)
  await clock.advance(1000)
  const data = { message: 'The tool has not answered within 60 seconds' }
  const failure = left({ kind: 'error', load: { sign: 'ProsperoPubCmdImageInfoUnknownError', data } })
  expect(await Promise.all(cards)).toEqual([failure, failure])
  expect(await desk.runs()).toHaveLength(1)
  expect(await imageInfo(file)).toEqual(right(expect.objectContaining({ titleName: 'Comet' })))
})

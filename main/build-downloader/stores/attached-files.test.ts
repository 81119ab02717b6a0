/*
 * Runs the attached files feature against an in-memory shell, a temporary folder on the real disk
 * and a `fetch` that answers with whatever the test supplies. Each test opens a page with
 * `openPage`, asks the download channel for a file, and then checks what is on disk, and in the
 * table also what the page was told. The tests share `folder`, which is made before each one and
 * removed after it.
 */
import { mkdtemp, readdir, readFile, rm, stat } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { BuildAttachedFileChannels } from '../../../shared/installers/attached-file.ts'
import { makePageClient } from '../../../test/harness/page-client.ts'
import { makeMainBridge } from '../../bridge/bridge.ts'
import type { Hub } from '../../frame/hub.ts'
import { memoryShell } from '../../shell/memory/memory-shell.ts'
import { buildAttachedFilesFeature } from './attached-files.ts'

let folder = ''
beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'attached-'))
})
afterEach(() => rm(folder, { recursive: true, force: true }))

/** A page that downloads a file. The member saves it under the name `chosen`, or cancels if that is null. */
async function openPage(chosen: string | null, answer: () => Response) {
  // The tests list `folder` and expect nothing but the download in it, so they also depend on
  // `user` not being created there.
  const shell = memoryShell({ userData: path.join(folder, 'user') })
  shell.answers.saveDialog = [chosen ? path.join(folder, chosen) : undefined]
  const bridge = makeMainBridge(shell.channel)
  bridge.declare(BuildAttachedFileChannels)
  const fetch = () => Promise.resolve(answer())
  // The feature takes only these three parts from the hub, which is why the cast is enough. If it
  // used another part, that would be undefined here.
  await buildAttachedFilesFeature.start({ shell, bridge, machine: { fetch } } as unknown as Hub)
  await shell.createWindow({ show: true, background: 'black' }).load()
  return { shell, page: makePageClient(shell.connectPage()) }
}

test.each([
  ['an existing file is saved', 'notes.txt', 200, ['notes.txt'], 'saved'],
  ['an error page is not saved', 'notes.txt', 404, [], 'failed'],
  ['nothing is reported if the member cancels', null, 200, [], 'quiet'],
])('%s', async (_case, chosen, status, files, outcome) => {
  const { shell, page } = await openPage(chosen, () => new Response('content', { status }))
  const saved = page.hearBare(BuildAttachedFileChannels.saveSuccessfully)
  const failed = page.hearBare(BuildAttachedFileChannels.error)

  // Mixes both separators, because `path.win32.basename` cuts at either one on every platform.
  // What remains as the suggested name is `notes.txt`, without the parent folder or `Startup`.
  const filename = '..\\Startup/notes.txt'
  await page.ask(BuildAttachedFileChannels.download, { url: 'https://x.example/1', filename })
  expect(shell.recorded('saveDialog')).toMatchObject([{ defaultPath: 'notes.txt' }])
  const heard = saved.all.length > 0 ? 'saved' : failed.all.length > 0 ? 'failed' : 'quiet'
  expect([heard, await readdir(folder)]).toEqual([outcome, files])
  for (const file of files) expect(await readFile(path.join(folder, file), 'utf8')).toBe('content')
})

test('a large file is written to disk while it is still arriving', async () => {
  const stored: number[] = []
  async function* pieces() {
    for (let piece = 0; piece < 3; piece++) {
      // Measures whatever file is there, under any name, because the final name need not exist
      // before the last piece has arrived.
      const [name] = await readdir(folder)
      stored.push(name ? (await stat(path.join(folder, name))).size : 0)
      yield new Uint8Array(100_000)
    }
  }
  const { page } = await openPage('film.mp4', () => new Response(ReadableStream.from(pieces())))
  await page.ask(BuildAttachedFileChannels.download, { url: 'https://x.example/1', filename: 'film.mp4' })
  // The last entry is taken before the third piece is handed over, when at most 200,000 of the
  // 300,000 bytes can have been written. Any size above 0 therefore shows that writing began
  // before the download ended.
  expect(stored.at(-1)).toBeGreaterThan(0)
  expect((await stat(path.join(folder, 'film.mp4'))).size).toBe(300_000)
})

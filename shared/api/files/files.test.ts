import { afterAll, beforeAll, expect, test } from 'vitest'

import { startStudio } from '../../../studio/studio.ts'
import type { Studio } from '../../../studio/studio.ts'
import { checkOperations } from '../../../test/operation-cases.ts'
import * as operations from './operations.ts'
import {
  fetchFileContent,
  fetchFileContentLength,
  fetchFilePartialContent,
  readFileLength,
} from './stored-files.ts'

checkOperations('files', operations, ({ world, storage }) => {
  const { namespace } = world
  const comet = world.game('Comet')
  storage.put(`games/${comet.id}/maps/harbor.txt`, 'map')
  storage.put('addons/ps5/tools.zip', 'tools')
  return {
    fetchFileByGame: {
      with: { namespace, gameId: comet.id, filePath: 'maps/harbor.txt' },
      asks: `GET /files/namespaces/${namespace}/games/${comet.id}/files/maps%2Fharbor.txt`,
      reply: { filepath: 'maps/harbor.txt' },
    },
    fetchFileByAddonType: {
      with: { namespace, addonType: 'ps5', filePath: 'tools.zip' },
      asks: `GET /files/namespaces/${namespace}/addon/ps5/files/tools.zip`,
      reply: { download_url: expect.stringContaining('signature') as string },
    },
  }
})

let studio: Studio
beforeAll(async () => {
  studio = await startStudio()
  studio.storage.put('game.log', 'first line\nsecond line\n')
})
afterAll(() => studio.stop())

test('reads a stored file, a part of it and its length without sending the token', async () => {
  const fileUrl = studio.storage.readAddress('game.log')
  expect(await fetchFileContent({ fileUrl })).toMatchObject({ right: 'first line\nsecond line\n' })
  const part = await fetchFilePartialContent({ fileUrl, byteStart: 6, byteEnd: 9 })
  expect(part).toMatchObject({ right: 'line' })
  const length = await fetchFileContentLength({ fileUrl })
  expect(length._tag === 'Right' && readFileLength(length.right)).toBe(23)
  expect(studio.requests.map(({ headers }) => headers.range)).toEqual([undefined, 'bytes=6-9', 'bytes=0-0'])
  for (const { headers } of studio.requests) expect(headers).not.toHaveProperty('authorization')
})

test('a missing length counts as 0, and a refused download returns the error', async () => {
  expect(readFileLength(new Response(''))).toBe(0)
  const fileUrl = studio.storage.readAddress('game.log').replace('signature=', 'signature=0')
  expect(await fetchFileContent({ fileUrl })).toMatchObject({ left: { load: { data: { code: 403 } } } })
})

test.each(['', '/games/game.log', 'data:,secret', 'javascript:0'])(
  '%j is not requested, because it is not an http(s) address',
  async (fileUrl) => {
    const replies = [
      await fetchFileContent({ fileUrl }),
      await fetchFileContentLength({ fileUrl }),
      await fetchFilePartialContent({ fileUrl, byteStart: 0, byteEnd: 1 }),
    ]
    for (const reply of replies)
      expect(reply).toMatchObject({ left: { load: { sign: 'FetchErrorNetwork' } } })
  },
)

import { mkdir, writeFile } from 'node:fs/promises'
import path from 'node:path'

import { expect, test } from 'vitest'

import type { BridgeOperations } from '../../shared/bridge/client.ts'
import { right } from '../../shared/core/result.ts'
import type { CommonUploadManagerChannels } from '../../shared/installers/upload-channels.ts'
import type { UploadRequest } from '../../shared/installers/upload-records.ts'
import { accepted, startForEachTest } from './hub-with-proxies.ts'

type Uploads = BridgeOperations<typeof CommonUploadManagerChannels>
interface UploadUtils {
  initiateQueryPlatformHints: Uploads['initiateQueryPlatformHint']
  grabQueryPlatformHints: Uploads['grabQueryPlatformHint']
  isPlatformEntryPointExist: Uploads['isEntryPointExist']
}

// There the maker's tool takes both kinds of builds.
const current = startForEachTest({ platform: 'darwin' })

const FILES = 30

async function makeFolder(): Promise<string> {
  const folder = path.join(current().hub.folder, 'to upload')
  await mkdir(path.join(folder, 'Content'), { recursive: true })
  await writeFile(path.join(folder, 'Comet.exe'), 'the game')
  for (let level = 1; level < FILES; level++) {
    await writeFile(path.join(folder, `Content/Level${level}.pak`), `level ${level}`)
  }
  return folder
}

function requestFor(type: UploadRequest['type'], gameArchivePath: string): UploadRequest {
  const { studio } = current()
  const { row, content } = studio.world.game('Comet').build({ empty: true, smart: type === 'smartbuild' })
  return {
    type,
    param: {
      namespace: studio.signIn().namespace,
      gameId: content.gameId,
      gameVersionId: row.game_version_id,
      gameBuildId: row.id,
      gameArchivePath,
      entryPointPath: 'Comet.exe',
    },
  }
}

test.each(['smartbuild', 'buildinfo'] as const)(
  'a folder is looked through and uploaded as a %s, over a reload of the page',
  async (type) => {
    const { studio, proxies } = current()
    const uploads = proxies.operations<Uploads>('commonUploadManagerProxy.bridge')
    const utils = proxies.operations<UploadUtils>('commonUploadManagerProxy.bridge.utils')
    const folder = await makeFolder()
    const query = await utils.initiateQueryPlatformHints({ dirPath: folder })
    const found = accepted((await utils.grabQueryPlatformHints(query))!)
    expect(found.hints[0]).toEqual({ platform: 'windows', filePaths: ['Comet.exe'] })
    const chosen = { gameArchivePath: folder, entryPoint: 'Comet.exe' }
    expect(await utils.isPlatformEntryPointExist(chosen)).toBe(true)

    const endSlowness = studio.faults.every('PUT *', { delayMs: 100 })
    const output = await proxies.hear<{ id: string }>('commonUploadManagerProxy.events.out')
    const request = requestFor(type, folder)
    const id = accepted(await uploads.upload(request))
    const uploadedFiles = async () => (await uploads.getProgress(id))?.uploadedFile ?? 0
    await expect.poll(uploadedFiles, { timeout: 10_000 }).toBeGreaterThan(0)
    await output.until((line) => line.id === id)

    const before = await uploadedFiles()
    await proxies.reload()
    await expect.poll(uploadedFiles, { timeout: 10_000 }).toBeGreaterThan(before)
    endSlowness()
    expect(await uploads.awaitOn(id)).toEqual(right({ type, code: 0, canceled: false }))
    const arrived = studio.world.contents.get(request.param.gameBuildId)!
    expect([arrived.state, arrived.files.length]).toEqual(['AVAILABLE', FILES])
  },
)

test('an upload that the member cancels ends as cancelled', async () => {
  const { studio, proxies, tool } = current()
  const uploads = proxies.operations<Uploads>('commonUploadManagerProxy.bridge')
  await tool.order({ command: 'upload', afterFiles: 1, end: 'waits' })
  const request = requestFor('smartbuild', await makeFolder())
  const id = accepted(await uploads.upload(request))
  const ended = uploads.awaitOn(id)
  await expect.poll(() => uploads.getProgress(id), { timeout: 10_000 }).toMatchObject({ uploadedFile: 1 })
  await uploads.cancelUpload(id)
  expect(await ended).toMatchObject({ left: { canceled: true } })
  expect(studio.world.contents.get(request.param.gameBuildId)?.state).not.toBe('AVAILABLE')
})

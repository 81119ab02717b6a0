import { createHash } from 'node:crypto'
import { mkdtemp, rm, symlink, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import type { BuildInfoManifest } from '../../../shared/api/build-info/records.ts'
import type { VerificationStatusUpdate } from '../../../shared/installers/verification.ts'
import { makeChecksums } from '../transfer/checksums.ts'
import { VerificationController, verify } from './verify.ts'

const checksums = makeChecksums()
let folder = ''
beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'verify-'))
})
afterEach(() => rm(folder, { recursive: true, force: true }))

/** Writes correct files and returns their manifest. */
async function installBuild(files: Record<string, Buffer>): Promise<BuildInfoManifest> {
  for (const [name, content] of Object.entries(files)) await writeFile(path.join(folder, name), content)
  return {
    buildId: 'b',
    appId: 'comet',
    baseUrls: [],
    displayVersion: '1.0',
    buildInfoVersion: '1',
    files: Object.entries(files).map(([name, content]) => ({
      path: name,
      uuid: name,
      filesize: content.length,
      checksum: createHash('sha256').update(content).digest('hex'),
      blocks: [],
    })),
  }
}

async function run(manifest: BuildInfoManifest) {
  const controller = new VerificationController()
  const updates: VerificationStatusUpdate[] = []
  const ends: unknown[] = []
  controller.subscribe('update', (status) => updates.push(status))
  controller.subscribe('finished', (summary) => ends.push(summary))
  controller.subscribe('error', (error) => ends.push(error))
  const control = { controlId: 'a', appDirectory: folder }
  const result = await verify({ controller, control, manifest, checksums })
  return { result, updates, ends }
}

test('the progress of a correct build counts every 64 KiB, and one more for each file', async () => {
  const manifest = await installBuild({ big: Buffer.alloc(3 * 65_536, 'b'), small: Buffer.from('s') })
  const { result, updates, ends } = await run(manifest)
  expect(updates.at(-1)).toEqual({ checked: 3 + 1 + 1 + 1, total: 3 })
  expect(ends).toEqual([{ verified: true }])
  expect(result).toMatchObject({ verified: true, progress: null })
})

test('truncated, changed, missing and outside files are broken, and the others count as complete', async () => {
  const content = Buffer.from('content')
  const names = ['fine', 'cut', 'changed', 'missing', 'link']
  const manifest = await installBuild(Object.fromEntries(names.map((name) => [name, content])))
  manifest.files.push({ ...manifest.files[0]!, path: '../fine' } as never)
  await writeFile(path.join(folder, 'cut'), 'conten')
  await writeFile(path.join(folder, 'changed'), 'CONTENT')
  await rm(path.join(folder, 'missing'))
  await rm(path.join(folder, 'link'))
  await symlink('./fine/', path.join(folder, 'link'))

  const { result } = await run(manifest)
  expect([...result.brokenFilePaths]).toEqual(['cut', 'changed', 'missing', 'link', '../fine'])
  const changed = createHash('sha256').update('CONTENT').digest('hex')
  expect([...result.expectedActualFileSize]).toEqual([
    '{ "expected": 7, "actual": 6 }',
    `{ "expected": ${manifest.files[0]!.checksum}, "actual": ${changed} }`,
    '{ "expected": 7, "actual": "not-exist" }',
  ])
  expect(result.progress).toMatchObject({
    status: 'broken',
    appVersion: '1.0',
    files: {
      fine: { committed: true, blocks: {}, isDelta: false },
      changed: { committed: false, blocks: {}, isDelta: true },
    },
  })
})

test('a file that cannot be read does not mark the build as broken', async () => {
  const manifest = await installBuild({ locked: Buffer.from('x') })
  const control = { controlId: 'a', appDirectory: folder }
  const locked = {
    ...checksums,
    digest: () => Promise.resolve({ _tag: 'Left', left: { code: 'EBUSY' } } as const),
  }
  const result = await verify({
    controller: new VerificationController(),
    control,
    manifest,
    checksums: locked,
  })
  expect([result.verified, result.progress, String(result.error)]).toEqual([
    false,
    null,
    'Error: locked cannot be read (EBUSY)',
  ])
})

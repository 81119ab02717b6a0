/** Packs the hub as for members, and starts what is in the archive. Only Electron's program is a stand-in. */
import { mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { createRequire } from 'node:module'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterAll, beforeAll, expect, test } from 'vitest'

import { runBuiltHub } from '../../test/tools/electron/run-built-hub.ts'
import { packagingDir } from './configuration.ts'
import { packHub } from './pack.ts'
import { installPacker } from './packer.ts'
import { writeWindowsFeed } from './update-feed.ts'

/**
 * The packer finds the program's fuses by this text. A version and the number of fuses follow, then one character for
 * each.
 */
const FUSES = 'dL7pKGdnNz796PbbjQWNKmHXBZaB9tsX\x01\x08'

const NO_NETWORK = /ENOTFOUND|EAI_AGAIN|ECONN|ETIMEDOUT|ENETUNREACH|EHOSTUNREACH/

let folder: string
let isOffline = false

async function placeElectron(): Promise<string> {
  const electronDist = path.join(folder, 'electron')
  await mkdir(electronDist)
  await writeFile(path.join(electronDist, 'electron'), `${FUSES}10110011`)
  await writeFile(path.join(electronDist, 'LICENSE'), '')
  return electronDist
}

beforeAll(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'hub-packed-'))
  await installPacker().catch((error: Error) => {
    if (!NO_NETWORK.test(error.message)) throw error
    isOffline = true
  })
  if (isOffline) return console.log('No network: the packer is not installed, and its tests are skipped.')
  await packHub({
    platform: 'linux',
    outputDir: path.join(folder, 'out'),
    electronDist: await placeElectron(),
  })
  const { extractAll } = createRequire(path.join(packagingDir, 'package.json'))('@electron/asar') as {
    extractAll(archive: string, folder: string): void
  }
  // Electron presents the archive to the hub as a folder with this name.
  extractAll(path.join(folder, 'out/linux-unpacked/resources/app.asar'), path.join(folder, 'app.asar'))
})
afterAll(() => rm(folder, { recursive: true, force: true }))

const filesOf = async (place: string) =>
  (await readdir(path.join(folder, place), { recursive: true, withFileTypes: true }))
    .filter((entry) => entry.isFile())
    .map((entry) => path.relative(path.join(folder, place), path.join(entry.parentPath, entry.name)))

test('an installation contains what the hub needs, and nothing that only development needs', async ({
  skip,
}) => {
  skip(isOffline)
  const files = await filesOf('app.asar')
  const withoutParts = files.filter((file) => path.basename(path.dirname(file)) !== 'assets')
  expect(withoutParts.map((file) => file.replaceAll(path.sep, '/')).sort()).toEqual([
    'dist/main/entry-electron.js',
    'dist/main/preload.cjs',
    'dist/main/script-runner.cjs',
    'dist/page/index.html',
    'dist/page/preview.html',
    'images/IconTemplate.png',
    'package.json',
  ])
  const texts = await Promise.all(files.map((file) => readFile(path.join(folder, 'app.asar', file), 'utf8')))
  // These texts occur only in the sample studio, in the gallery and in React's development build.
  for (const trace of ['Luis Ferreira', 'data-gallery', 'React DevTools']) {
    expect(files.filter((_, index) => texts[index]!.includes(trace))).toEqual([])
  }
})

test('the packed hub starts, finds its tools beside the archive and quits', async ({ skip }) => {
  skip(isOffline)
  const seen = await runBuiltHub({
    appDir: path.join(folder, 'app.asar'),
    platform: 'darwin',
    userData: path.join(folder, 'data/default'),
    isPackaged: true,
  })
  expect(seen).toMatchObject({
    page: await readFile(path.join(folder, 'app.asar/dist/page/index.html'), 'utf8'),
    trayImageBytes: expect.any(Number),
    tool: path.join(folder, 'libs/nimbrel-cli-mac/NimbrelCLI'),
  })
  expect(await filesOf('out/linux-unpacked/resources/libs')).toContain(
    path.join('docs-kelvo', 'kelvo-docs-site-map.json'),
  )
})

test('other programs cannot run their code as the hub', async ({ skip }) => {
  skip(isOffline)
  const program = await readFile(path.join(folder, 'out/linux-unpacked/kelvo-hub'), 'latin1')
  const [runAsNode, , nodeOptions, inspect, , onlyFromArchive] = program.slice(FUSES.length)
  expect({ runAsNode, nodeOptions, inspect, onlyFromArchive }).toEqual({
    runAsNode: '0',
    nodeOptions: '0',
    inspect: '0',
    onlyFromArchive: '1',
  })
})

test('an installer without the hub in it is never published', async () => {
  const feed = path.join(folder, 'feed')
  await mkdir(feed)
  await writeFile(path.join(feed, 'hub-full.nupkg'), 'the hub')
  await writeFile(path.join(feed, 'hub.exe'), 'setup')
  await expect(writeWindowsFeed(feed)).rejects.toThrow('The installer is empty')
  await writeFile(path.join(feed, 'hub.exe'), 'setup with the hub')
  await writeWindowsFeed(feed)
  expect((await readdir(feed)).sort()).toEqual(['hub-full.nupkg', 'hub.exe', 'icon.ico', 'latest.json'])
})

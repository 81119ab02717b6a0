import { existsSync } from 'node:fs'
import { appendFile, mkdir, mkdtemp, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { findMacEntryPoint, removeUnpackedBundle } from './mac-bundles.ts'
import type { MacBuild, RunMacTool } from './mac-bundles.ts'

let appDirectory = ''
beforeEach(async () => {
  appDirectory = await mkdtemp(path.join(tmpdir(), 'bundles-'))
  await mkdir(path.join(appDirectory, 'packed'))
  for (const name of ['Comet.zip', 'Comet.dmg']) await writeFile(path.join(appDirectory, 'packed', name), '1')
})
afterEach(() => rm(appDirectory, { recursive: true, force: true }))

/** Replaces the macOS tools that a launch needs. The unpacked bundle gets the content of the archive. */
function macTools() {
  const runs: string[] = []
  const volume = path.join(appDirectory, 'packed', 'Volumes', 'Comet')
  const run: RunMacTool = async (command, args) => {
    runs.push([command, args[0]].join(' '))
    if (command === 'ditto') await fillBundle(path.join(args[3]!, 'Comet.app'), args[2]!)
    if (command === 'cp') await fillBundle(path.join(args[2]!, path.basename(args[1]!)), args[1]!)
    if (args[0] !== 'attach') return ''
    await fillBundle(path.join(volume, 'inner', 'Comet.app'), args[3]!)
    return `/dev/disk4\tGUID_partition_scheme\t\n/dev/disk4s1\tApple_HFS\t${volume}\n`
  }
  return { runs, run }
}

const contentOf = (bundle: string) => readFile(path.join(bundle, 'content'), 'utf8')
async function fillBundle(bundle: string, from: string): Promise<void> {
  await mkdir(bundle, { recursive: true })
  const content = from.endsWith('.app') ? await contentOf(from) : await readFile(from, 'utf8')
  await writeFile(path.join(bundle, 'content'), content)
}

const find = (entryPoint: string, { run } = macTools(), more: Partial<MacBuild> = {}) =>
  findMacEntryPoint({ appDirectory, entryPoint, ...more }, run)

test.each(['packed/Comet.zip', 'packed/Comet.dmg'])(
  '%s is unpacked only once, until it changes',
  async (archive) => {
    const tools = macTools()
    const starts = await Promise.all([find(archive, tools), find(archive, tools)])
    expect(starts[0]).toMatch(/Comet\.app$/)
    expect(starts[1]).toBe(starts[0])
    const bundle = path.join(appDirectory, starts[0])
    expect(await contentOf(bundle)).toBe('1')
    const { length: runs } = tools.runs
    expect(tools.runs).toEqual([...new Set(tools.runs)])

    await appendFile(path.join(appDirectory, archive), '2')
    expect(await find(archive, tools)).toBe(starts[0])
    expect([await contentOf(bundle), tools.runs.length]).toEqual(['12', 2 * runs])

    await removeUnpackedBundle(appDirectory)
    expect(await readdir(appDirectory)).toEqual(['packed'])
  },
)

test('a partly unpacked application, left by a killed hub or a full disk, is never used', async () => {
  const { run } = macTools()
  const fails: RunMacTool = async (command, args) => {
    await run(command, args)
    throw new Error('No space left on device')
  }
  expect(await find('packed/Comet.zip', { runs: [], run: fails })).toBe('packed/Comet.zip')
  await mkdir(path.join(appDirectory, 'kelvo-hub-unpacked.part', 'Half.app'), { recursive: true })
  expect(await find('packed/Comet.zip')).toMatch(/Comet\.app$/)
  expect(existsSync(path.join(appDirectory, 'kelvo-hub-unpacked.part'))).toBe(false)
})

test('an existing bundle is only used if it is part of the build', async () => {
  await writeFile(path.join(appDirectory, 'Comet.zip'), 'new')
  for (const name of ['Benchmark.app', 'Comet.app']) await mkdir(path.join(appDirectory, name))
  const tools = macTools()
  const ships = (bundle: string) => bundle === 'Comet.app'
  expect(await find('Comet.zip', tools, { ships })).toBe('Comet.app')
  expect(await find('Comet.app', tools)).toBe('Comet.app')
  expect(tools.runs).toEqual([])
  // In these cases, an earlier version of the hub has unpacked the existing bundles from an older archive.
  for (const more of [{}, { ships: () => false }]) {
    const bundle = await find('Comet.zip', tools, more)
    expect(await contentOf(path.join(appDirectory, bundle))).toBe('new')
  }
  expect(await find('../Comet.zip')).toBe('../Comet.zip')
})

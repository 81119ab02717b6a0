import { mkdir, mkdtemp, rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import path from 'node:path'

import { afterEach, beforeEach, expect, test } from 'vitest'

import { findMacEntryPoint } from './mac-bundles.ts'

let folder = ''
beforeEach(async () => {
  folder = await mkdtemp(path.join(tmpdir(), 'bundles-'))
  await mkdir(path.join(folder, 'game', 'packed'), { recursive: true })
})
afterEach(() => rm(folder, { recursive: true, force: true }))

/** The tools of macOS, as far as a launch uses them. */
function macTools() {
  const runs: string[] = []
  const image = path.join(folder, 'Volumes', 'Comet')
  const run = async (command: string, args: readonly string[]) => {
    runs.push([command, args[0]].join(' '))
    if (command === 'ditto') await mkdir(path.join(args[3]!, 'Comet.app'))
    if (command === 'cp') await mkdir(path.join(args[2]!, path.basename(args[1]!)))
    if (args[0] !== 'attach') return ''
    await mkdir(path.join(image, 'inner', 'Comet.app'), { recursive: true })
    return `/dev/disk4\tGUID_partition_scheme\t\n/dev/disk4s1\tApple_HFS\t${image}\n`
  }
  return { runs, run }
}

const find = (entryPoint: string, { run } = macTools()) =>
  findMacEntryPoint(path.join(folder, 'game'), entryPoint, run)

test('a bundle is taken out of an archive or a disk image, beside which it then lies', async () => {
  expect(await find('packed/Comet.zip')).toBe(path.join('packed', 'Comet.app'))
  await rm(path.join(folder, 'game', 'packed', 'Comet.app'), { recursive: true })
  const tools = macTools()
  expect(await find('packed/Comet.dmg', tools)).toBe(path.join('packed', 'Comet.app'))
  expect(tools.runs).toEqual(['hdiutil attach', expect.stringMatching(/^cp -R/), 'hdiutil detach'])
})

test('a bundle that is there already is used, and a tool that fails leaves the entry point as it was', async () => {
  const run = () => Promise.reject(new Error('No such tool'))
  expect(await find('Comet.zip', { runs: [], run })).toBe('Comet.zip')
  expect(await find('../Comet.zip')).toBe('../Comet.zip')
  await mkdir(path.join(folder, 'game', 'Comet.app'))
  const tools = macTools()
  expect(await find('Comet.zip', tools)).toBe('Comet.app')
  expect(tools.runs).toEqual([])
})

import { existsSync } from 'node:fs'
import { readdir, rename, rm, stat } from 'node:fs/promises'
import path from 'node:path'

import { inTurn } from '../../shared/core/in-turn.ts'

const root = path.join(import.meta.dirname, '../..')
const SOURCES = ['renderer', 'shared', 'images', 'vite.config.ts', 'package-lock.json']

async function newestChangeMs(): Promise<number> {
  const filesOf = async (source: string) => {
    const place = path.join(root, source)
    if (!(await stat(place)).isDirectory()) return [place]
    const entries = await readdir(place, { recursive: true })
    return [place, ...entries.map((entry) => path.join(place, entry))]
  }
  const files = (await Promise.all(SOURCES.map(filesOf))).flat()
  const times = await Promise.all(files.map(async (file) => (await stat(file)).mtimeMs))
  return Math.max(...times)
}

const modifiedMs = (file: string) =>
  stat(file).then(
    ({ mtimeMs }) => mtimeMs,
    () => 0,
  )

/** A test may start several hubs at the same time. */
const oneByOne = inTurn()

/**
 * Returns the folder with the built page and the pages that only tests need. Builds them if the sources have changed.
 * Each build gets its own folder, since other tests may still read the old one.
 */
export const buildPage = (): Promise<string> => oneByOne(findOrBuild)

async function findOrBuild(): Promise<string> {
  const folder = path.join(root, `.cache/page-${Math.round(await newestChangeMs())}`)
  if (existsSync(folder)) return folder
  const { build } = await import('vite')
  const unfinished = `${folder}-${process.pid}`
  await build({
    configFile: path.join(root, 'vite.config.ts'),
    mode: 'testing',
    logLevel: 'warn',
    build: { outDir: unfinished },
  })
  // Fails if another test has just built the same sources.
  await rename(unfinished, folder).catch(() => rm(unfinished, { recursive: true }))
  await removeForgottenPages()
  return folder
}

const FORGOTTEN_AFTER_MS = 3_600_000

async function removeForgottenPages(): Promise<void> {
  const cache = path.join(root, '.cache')
  for (const name of await readdir(cache)) {
    const folder = path.join(cache, name)
    const isOld = (await modifiedMs(folder)) < Date.now() - FORGOTTEN_AFTER_MS
    if (name.startsWith('page-') && isOld) await rm(folder, { recursive: true, force: true })
  }
}

/** The verification of a large build, in a whole hub whose page goes on asking, beside openssl on all cores. */
import { availableParallelism } from 'node:os'
import path from 'node:path'

import { fetchBuildInfoManifest } from '../../shared/api/build-info/operations.ts'
import { sleep } from '../../shared/core/clock.ts'
import { isLeft } from '../../shared/core/result.ts'
import type { Result } from '../../shared/core/result.ts'
import { DownloadManagerChannels as Downloads } from '../../shared/installers/download-manager-channels.ts'
import { SessionManagerChannels } from '../../shared/session/channels.ts'
import { SessionHelper } from '../../shared/session/session.ts'
import { startKillableHub } from '../../test/harness/killable-hub/killable-hub.ts'
import type { KillableHub } from '../../test/harness/killable-hub/killable-hub.ts'
import type { Figure, Measurement } from '../bench.ts'
import { run, secondsOf, withFolder, withStudio } from './install/processes.ts'
import type { StudioPlace } from './install/studio-process.ts'

const FILE_BYTES = 2 ** 28
const FILES_PER_CORE = 2
const CALL_EVERY_MS = 5
const controlId = 'bench'

function accepted<Value>(result: Result<unknown, Value>): Value {
  if (isLeft(result)) throw new Error(`Refused: ${JSON.stringify(result.left)}`)
  return result.right
}

async function install({ page }: KillableHub, place: StudioPlace, appDirectory: string) {
  const { namespace, apiParam, build, session } = place
  const manifest = accepted(await fetchBuildInfoManifest({ apiParam, namespace, ...build }))
  const runtimeDependencies = { namespace, buildId: build.infoId }
  await page.ask(SessionManagerChannels.setSession, SessionHelper.intoDestructured(session)!)
  accepted(await page.ask(Downloads.install, { controlId, appDirectory, manifest, runtimeDependencies }))
  while ((await page.ask(Downloads.getDownloadStateTree, controlId)).own.installing) await sleep(100)
  return manifest
}

/** Each core reads files of its own. */
function hashWithOpenssl(files: string[]): Promise<unknown> {
  const shares = Array.from({ length: files.length / FILES_PER_CORE }, (_, core) =>
    files.slice(core * FILES_PER_CORE, (core + 1) * FILES_PER_CORE),
  )
  return Promise.all(shares.map((share) => run('openssl', 'dgst', '-sha256', ...share)))
}

/** Resolves with the slowest answer that the page got meanwhile. */
async function verify({ page }: KillableHub, manifest: unknown): Promise<number> {
  accepted(await page.ask(Downloads.verify, { controlId, manifest }))
  let slowestAnswerMs = 0
  for (;;) {
    const askedMs = performance.now()
    const { own } = await page.ask(Downloads.getDownloadStateTree, controlId)
    slowestAnswerMs = Math.max(slowestAnswerMs, performance.now() - askedMs)
    if (!own.verifying) break
    await sleep(CALL_EVERY_MS)
  }
  const { own } = await page.ask(Downloads.getDownloadStateTree, controlId)
  if (own.progressShortSummary?.status !== 'installed') throw new Error('The build was found broken')
  return slowestAnswerMs
}

const verification: Measurement = () => {
  const cores = availableParallelism()
  const names = Array.from({ length: cores * FILES_PER_CORE }, (_, at) => `data${at}.pak`)
  const files = Object.fromEntries(names.map((name) => [name, FILE_BYTES]))
  return withStudio({ build: { files } }, (place) =>
    withFolder(async (folder): Promise<Figure[]> => {
      const hub = await startKillableHub({ folder, speed: 1, buildVars: place.hubVars })
      const appDirectory = path.join(folder, 'game')
      const manifest = await install(hub, place, appDirectory)
      const ceiling = await secondsOf(() =>
        hashWithOpenssl(names.map((name) => path.join(appDirectory, name))),
      )
      let slowestAnswerMs = 0
      const seconds = await secondsOf(async () => {
        slowestAnswerMs = await verify(hub, manifest)
      })
      await hub.quit()
      const gigabytes = (names.length * FILE_BYTES) / 2 ** 30
      return [
        { what: `openssl on ${cores} cores over ${gigabytes} GB`, value: ceiling, unit: 's' },
        { what: '  verification: its share of that speed', value: ceiling / seconds, unit: '', atLeast: 0.8 },
        { what: '  slowest answer to the page meanwhile', value: slowestAnswerMs, unit: 'ms', atMost: 50 },
      ]
    }),
  )
}

export default [verification]

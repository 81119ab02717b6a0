/**
 * The whole life of a plain build, with random interruptions: the hub is killed, downloads are paused, the network
 * fails, files are damaged. The seed determines what happens, as far as the timing of processes and the network
 * allows.
 */
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'

import { startStudio } from '../../studio/studio.ts'
import { hurriedClock } from '../clock.ts'
import { PATIENCE_MS } from '../patience.ts'
import { makeRandom } from '../random.ts'
import { placeDiffer } from '../tools/differ/place-differ.ts'
import { makeChapters } from './build-life/chapters.ts'
import type { Scene } from './build-life/chapters.ts'
import { makeMember } from './build-life/member.ts'
import { makeTroubles } from './build-life/troubles.ts'

/**
 * How many times faster than real time the hub's clock runs. With a slow clock, a killed hub leaves an older record
 * behind.
 */
const SPEEDS = [8, 30, 300]
/** The real delay of each reply. In that time the hub can write its records to the disk. */
const ANSWER_MS = [0, 20, 80]

export interface BuildLife {
  seed: number
  /** What happened, in order. */
  events: string[]
  /** Null if every file was right after each step. */
  failure: string | null
  /** The files of the hub and its builds. Deleted unless the run has failed. */
  folder: string
}

export async function liveBuildLife(seed: number): Promise<BuildLife> {
  const folder = await mkdtemp(path.join(os.tmpdir(), `build-life-${seed}-`))
  const life: BuildLife = { seed, events: [], failure: null, folder }
  const begunMs = performance.now()
  const tell = (event: string) => void life.events.push(`${Math.round(performance.now() - begunMs)} ${event}`)
  const random = makeRandom(seed)
  const speed = random.pick(SPEEDS)
  const studio = await startStudio({ seed: `life ${seed}`, clock: hurriedClock(speed), keepsRequests: false })
  studio.world.member('Ada Brandt', 'admin')
  studio.faults.every('GET */storage/*', { delayMs: random.pick(ANSWER_MS) * speed })
  try {
    await live({ random, studio, folder, tell }, speed)
    await rm(folder, { recursive: true, force: true, maxRetries: 5 })
  } catch (thrown) {
    life.failure = thrown instanceof Error ? thrown.message : String(thrown)
  } finally {
    await studio.stop()
  }
  return life
}

async function live(scene: Omit<Scene, 'member'>, speed: number): Promise<void> {
  const { random, studio, folder, tell } = scene
  const libs = path.join(folder, 'libs')
  await placeDiffer(libs)
  const member = makeMember({
    studio,
    troubles: makeTroubles({ random, studio, most: random.between(4, 14), tell }),
    hubOptions: { folder, speed, buildVars: { ...studio.hubVars, LIBS_DIR: libs } },
    patienceMs: PATIENCE_MS,
    hasBlocksCache: random.chance(30),
    tell,
  })
  try {
    const chapters = makeChapters({ ...scene, member })
    await chapters.first()
    for (let left = random.between(2, 5); left > 0; left--) await chapters.next()
    await chapters.last()
  } finally {
    await member.leave()
  }
  await expectNoForgottenFailure(path.join(folder, 'output.txt'))
}

async function expectNoForgottenFailure(output: string): Promise<void> {
  const found = /^.*(uncaughtException|unhandledRejection)[^]{0,500}/m.exec(await readFile(output, 'utf8'))
  if (found) throw new Error(found[0])
}

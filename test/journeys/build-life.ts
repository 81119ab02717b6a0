/**
 * The whole life of a plain build as a member lives it, with everything that can come between: the hub dies at any
 * moment, downloads are paused, the network fails, files are damaged. What happens follows from the seed, as far as
 * processes and the network keep time.
 */
import { randomUUID } from 'node:crypto'
import { mkdtemp, readFile, rm } from 'node:fs/promises'
import os from 'node:os'
import path from 'node:path'

import { sleep } from '../../shared/core/clock.ts'
import type { InstallMode } from '../../shared/installers/install-mode.ts'
import { startStudio } from '../../studio/studio.ts'
import type { SampleBuild, Studio } from '../../studio/studio.ts'
import { hurriedClock } from '../clock.ts'
import { makeRandom } from '../random.ts'
import type { Random } from '../random.ts'
import { placeDiffer } from '../tools/differ/place-differ.ts'
import { damageFiles, findDifferences, keepOwnFile } from './build-life/game-folder.ts'
import type { GameFolder } from './build-life/game-folder.ts'
import { makeMember } from './build-life/member.ts'
import { firstFiles, nextFiles } from './build-life/sample-builds.ts'
import type { Files } from './build-life/sample-builds.ts'
import { makeTroubles } from './build-life/troubles.ts'

const PATIENCE_MS = 30_000
/** The progress record may be written once more after the end of an install. */
const WRITE_MS = 1000
const SPEEDS = [8, 30, 100]

export interface BuildLife {
  seed: number
  /** What happened, in order. */
  events: string[]
  /** Null when every file was right at every stage. */
  failure: string | null
  /** Everything that the life has left on disk. Only kept after a failure. */
  folder: string
}

export async function liveBuildLife(seed: number): Promise<BuildLife> {
  const folder = await mkdtemp(path.join(os.tmpdir(), `build-life-${seed}-`))
  const begun = performance.now()
  const life: BuildLife = { seed, events: [], failure: null, folder }
  const tell = (event: string) => void life.events.push(`${Math.round(performance.now() - begun)} ${event}`)
  const random = makeRandom(seed)
  const speed = random.pick(SPEEDS)
  const studio = await startStudio({ seed: `life ${seed}`, clock: hurriedClock(speed), keepsRequests: false })
  try {
    studio.world.member('Ada Brandt', 'admin')
    await live({ random, studio, speed, folder, tell })
    await rm(folder, { recursive: true, force: true, maxRetries: 5 })
  } catch (thrown) {
    life.failure = thrown instanceof Error ? thrown.message : String(thrown)
  } finally {
    await studio.stop()
  }
  return life
}

interface Scene {
  random: Random
  studio: Studio
  speed: number
  folder: string
  tell(event: string): void
}

async function live({ random, studio, speed, folder, tell }: Scene): Promise<void> {
  const libs = path.join(folder, 'libs')
  await placeDiffer(libs)
  const troubles = makeTroubles({ random, studio, most: random.between(3, 10), tell })
  const member = makeMember({
    studio,
    troubles,
    hubOptions: { folder, speed, buildVars: { ...studio.hubVars, LIBS_DIR: libs } },
    patienceMs: PATIENCE_MS,
    hasBlocksCache: random.chance(30),
    tell,
  })
  const comet = studio.world.game('Comet')
  let builds = 0
  const release = (files: Files) =>
    comet.build({ name: `build ${++builds}`, platform: 'linux', playable: true, files })
  const releaseNext = () => {
    // The program itself has to stay one that runs.
    const { [build.content.entryPoint]: _program, ...files } = build.files
    return release(nextFiles(files, random))
  }
  const newFolder = (name: string): GameFolder => ({
    controlId: randomUUID(),
    appDirectory: path.join(folder, 'games', name),
    ownFiles: new Map(),
  })

  let build = release(firstFiles(random))
  let place = newFolder('Comet')

  async function expectFiles(files: SampleBuild['files'] | null, where = place): Promise<void> {
    const giveUpAt = Date.now() + WRITE_MS
    let differences = await findDifferences(where, files)
    while (differences.length > 0 && Date.now() < giveUpAt) {
      await sleep(20)
      differences = await findDifferences(where, files)
    }
    if (differences.length > 0) throw new Error(differences.join(', '))
  }

  async function chooseMode(next: SampleBuild): Promise<InstallMode> {
    const t = random.pick(['LOCALDIFFCACHE', 'CLEANINSTALL', 'WITHDIFFCACHE'] as const)
    return t === 'WITHDIFFCACHE' ? member.diffBetween(build, next) : { t }
  }

  const chapters = {
    async update() {
      const next = releaseNext()
      await member.getBuild(place, next, await chooseMode(next))
      build = next
    },
    /** The way the page updates a build. */
    async updateInNewFolder() {
      const [old, next] = [place, releaseNext()]
      const fresh = newFolder(next.row.build_name)
      await member.getBuild(fresh, next, { t: 'CLEANINSTALL' })
      await expectFiles(build.files)
      await member.uninstall(old)
      await expectFiles(null, old)
      ;[place, build] = [fresh, next]
    },
    async changeOfMind() {
      const unwanted = newFolder(`unwanted ${builds}`)
      await keepOwnFile(unwanted, 'data/mine.txt')
      await member.getBuild(unwanted, releaseNext(), { t: 'CLEANINSTALL' }, random.between(1, 2))
      await member.uninstall(unwanted)
      await expectFiles(null, unwanted)
    },
    async repair() {
      tell((await damageFiles(place, build.files, random)).join(', '))
      const status = await member.verify(place, build)
      if (status !== 'broken') throw new Error(`A damaged build passes for ${status}`)
      await member.getBuild(place, build, { t: 'LOCALDIFFCACHE' })
    },
    async verify() {
      const status = await member.verify(place, build)
      if (status !== 'installed') throw new Error(`A good build passes for ${status}`)
    },
    async play() {
      const report = path.join(folder, 'report.txt')
      await member.play(place, build, report)
      if (!(await readFile(report, 'utf8')).includes('Comet starts')) throw new Error('The game did not run')
    },
    keepOwnFile: () => keepOwnFile(place, `data/my save ${random.between(1, 9)}`),
  }

  try {
    await keepOwnFile(place, 'notes/mine.txt')
    await member.getBuild(place, build, { t: 'CLEANINSTALL' })
    await expectFiles(build.files)
    for (let left = random.between(2, 5); left > 0; left--) {
      await chapters[random.pick(Object.keys(chapters) as (keyof typeof chapters)[])]()
      await expectFiles(build.files)
    }
    await member.uninstall(place)
    await expectFiles(null)
  } finally {
    await member.leave()
  }
}

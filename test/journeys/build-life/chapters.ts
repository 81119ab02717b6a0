/** The steps in the life of an installed build. All files are checked after each step. */
import { randomUUID } from 'node:crypto'
import { readFile } from 'node:fs/promises'
import path from 'node:path'

import { sleep } from '../../../shared/core/clock.ts'
import type { InstallMode } from '../../../shared/installers/install-mode.ts'
import type { SampleBuild, Studio } from '../../../studio/studio.ts'
import type { Random } from '../../random.ts'
import {
  damageFiles,
  describeFolder,
  findDifferences,
  keepFoldersAside,
  keepOwnFile,
  linkFolder,
  removeLink,
} from './game-folder.ts'
import type { GameFolder } from './game-folder.ts'
import type { JourneyMember } from './member.ts'
import { firstFiles, nextFiles } from './sample-builds.ts'
import type { Files } from './sample-builds.ts'

/** With smaller blocks, an update finds more of them in the old files. */
const BLOCK_BYTES = [2048, 16_384, 65_536]
/**
 * The local mode is listed twice, so it comes up more often. WITHDIFFCACHE is only a marker here,
 * because chooseMode must first fetch the diff that belongs to that mode.
 */
const UPDATE_MODES = ['LOCALDIFFCACHE', 'LOCALDIFFCACHE', 'WITHDIFFCACHE', 'CLEANINSTALL'] as const
/** The progress record may be written once more after the end of an install. */
const WRITE_MS = 1000

export interface Scene {
  random: Random
  studio: Studio
  member: JourneyMember
  /**
   * The games, the replaced folders and the report of the played game are all placed under this
   * root.
   */
  folder: string
  tell(event: string): void
}

/**
 * The steps share two variables: build is the release that should be installed, and place is
 * where. A step that changes either must leave both right when it returns, because next() then
 * compares the disk with them.
 */
export function makeChapters({ random, studio, member, folder, tell }: Scene) {
  const comet = studio.world.game('Comet')
  let builds = 0
  let drives = 0
  const release = (files: Files): SampleBuild =>
    comet.build({
      name: `build ${++builds}`,
      platform: 'linux',
      playable: true,
      files,
      content: { blockSize: random.pick(BLOCK_BYTES) },
    })
  // A new place has its own control id, so the hub treats it as an installation separate from the
  // others.
  const newPlace = (name: string): GameFolder => ({
    controlId: randomUUID(),
    appDirectory: path.join(folder, 'games', name),
    ownFiles: new Map(),
  })
  let build = release(firstFiles(random))
  let place = newPlace('Comet')

  // The new release descends from the installed build, not from the last one released. Two calls
  // in a row therefore give two different successors of the same build. The caller sets build
  // itself once the new release is installed.
  function releaseNext(): SampleBuild {
    // Every build keeps the same program, because it must be able to run.
    const { [build.content.entryPoint]: _program, ...files } = build.files
    return release(nextFiles(files, random))
  }

  async function expectFiles(files: SampleBuild['files'] | null, where: GameFolder): Promise<void> {
    // This has to precede the comparison, because it changes which own files are expected. If the
    // member has "shape/x" and the new build has a file "shape", the own file is now expected at
    // "shape (kept)/x".
    if (files) keepFoldersAside(where, files)
    const giveUpAt = Date.now() + WRITE_MS
    for (;;) {
      const differences = await findDifferences(where, files)
      if (differences.length === 0) return
      // The time is checked only after a comparison, so even a late start gets one full look at
      // the disk. Differences count as a failure only if they outlast WRITE_MS.
      if (Date.now() > giveUpAt) throw new Error(differences.join(', '))
      await sleep(20)
    }
  }

  async function chooseMode(next: SampleBuild): Promise<InstallMode> {
    const t = random.pick(UPDATE_MODES)
    return t === 'WITHDIFFCACHE' ? member.diffBetween(build, next) : { t }
  }

  // Only the files are needed of the build, so that leaveWithLink can pass a reduced list.
  // Afterwards nothing but the member's own files may remain.
  async function leave(left: GameFolder, { files }: Pick<SampleBuild, 'files'>): Promise<void> {
    await member.uninstall(left, async () => (await findDifferences(left, files)).length === 0)
    await expectFiles(null, left)
  }

  const middle = {
    async update() {
      // The mode is chosen while build is still the old release, because a diff leads from the old
      // one to the new one. Only after the update does build change.
      const next = releaseNext()
      await member.getBuild(place, next, await chooseMode(next))
      build = next
    },
    /** The page updates builds in this way. */
    async updateInNewFolder() {
      const [old, next] = [place, releaseNext()]
      place = newPlace(next.row.build_name)
      await member.getBuild(place, next, { t: 'CLEANINSTALL' })
      // The installation elsewhere must not have touched the old folder, so it is checked before
      // it is removed.
      await expectFiles(build.files, old)
      await leave(old, build)
      build = next
    },
    async twoAtOnce() {
      // The elements are evaluated in order, so the counter has already grown twice when the
      // folder is named. After build 3, the releases are 4 and 5, and the folder is "other 5".
      const [next, other, otherPlace] = [releaseNext(), releaseNext(), newPlace(`other ${builds}`)]
      await Promise.all([
        member.getBuild(place, next, { t: 'LOCALDIFFCACHE' }),
        member.getBuild(otherPlace, other, { t: 'CLEANINSTALL' }),
      ])
      // The check after the step covers only the main place, so the other one is checked and
      // removed here.
      build = next
      await expectFiles(other.files, otherPlace)
      await leave(otherPlace, other)
    },
    async changeOfMind() {
      const unwanted = newPlace(`unwanted ${builds}`)
      // This file is there before the install begins, and it must still be there after the
      // uninstall.
      await keepOwnFile(unwanted, 'data/mine.txt')
      const next = releaseNext()
      // After one or two attempts the build may be unfinished or complete. Uninstalling has to
      // work from either state.
      await member.getBuild(unwanted, next, { t: 'CLEANINSTALL' }, random.between(1, 2))
      await leave(unwanted, next)
    },
    async repair() {
      // Where something else was put in the place of a file, damageFiles also records it as an own
      // file under its "(kept)" name. The check after the repair therefore expects both the right
      // file and the thing that was in its way.
      tell((await damageFiles(place, build.files, random)).join(', '))
      const status = await member.verify(place, build)
      if (status !== 'broken') throw new Error(`The verification reports a damaged build as ${status}`)
      await member.getBuild(place, build, { t: 'LOCALDIFFCACHE' })
    },
    /**
     * Replaces a folder of the build by a link. Afterwards the build must be complete, and the linked folder
     * unchanged.
     */
    async linkFolder(): Promise<void> {
      const drive = path.join(folder, `drive ${++drives}`)
      const name = await linkFolder(place, drive)
      if (name === null) return
      tell(`${name} is a link`)
      // The description is taken after the folder was moved, so any later change to it comes from
      // the hub.
      const before = await describeFolder(drive)
      if (random.chance(50)) await middle.update()
      else {
        const status = await member.verify(place, build)
        if (status !== 'broken')
          throw new Error(`The verification reports a build with a linked folder as ${status}`)
        await member.getBuild(place, build, { t: 'LOCALDIFFCACHE' })
      }
      if ((await describeFolder(drive)) !== before) throw new Error('Files behind a link were touched')
      // The link is not among the expected files, so it must be gone before the check that follows
      // the step.
      await removeLink(place, name)
    },
    async leaveWithLink() {
      const [next, linked, drive] = [
        releaseNext(),
        newPlace(`linked ${builds}`),
        path.join(folder, `drive ${++drives}`),
      ]
      await member.getBuild(linked, next, { t: 'CLEANINSTALL' })
      const name = await linkFolder(linked, drive)
      if (name === null) return leave(linked, next)
      tell(`${name} is a link`)
      // From now on the link counts as the member's own, so the uninstall must leave it there with
      // the same target.
      linked.ownFiles.set(name, drive)
      const before = await describeFolder(drive)
      // Files behind the link are no longer files in place. If "data" is the link,
      // "data/sounds.pak" is left out and "readme.txt" stays. The slash in the prefix keeps a name
      // such as "database" from matching.
      const inPlace = Object.entries(next.files).filter(([file]) => !file.startsWith(`${name}/`))
      await leave(linked, { files: Object.fromEntries(inPlace) })
      if ((await describeFolder(drive)) !== before) throw new Error('Files behind a link were touched')
    },
    async verify() {
      const status = await member.verify(place, build)
      if (status !== 'installed') throw new Error(`The verification reports an undamaged build as ${status}`)
    },
    async play() {
      const report = path.join(folder, 'report.txt')
      await member.play(place, build, report)
      if (!(await readFile(report, 'utf8')).includes('Comet starts')) throw new Error('The game did not run')
    },
    moveFolder: () => member.moveFolder(place, `${place.appDirectory} moved`),
    keepOwnFile: () => keepOwnFile(place, `data/my save ${random.between(1, 9)}`),
  }
  // Updates in place are the hardest for the hub, so they occur more often.
  const names = ['update', 'update', 'update', ...Object.keys(middle)] as (keyof typeof middle)[]

  // first() must run before the others, since every step expects an installed build. last() reads
  // place and build when it is called, so it removes whatever the steps have left.
  return {
    async first(): Promise<void> {
      await keepOwnFile(place, 'notes/mine.txt')
      await member.getBuild(place, build, { t: 'CLEANINSTALL' })
      await expectFiles(build.files, place)
    },
    async next(): Promise<void> {
      await middle[random.pick(names)]()
      await expectFiles(build.files, place)
    },
    last: () => leave(place, build),
  }
}

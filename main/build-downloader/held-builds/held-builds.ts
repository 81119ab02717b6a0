/** Tells the member which program to close if a build could not be removed completely. */
import type { HeldBuild } from '../../../shared/installers/held-builds.ts'
import { HeldBuildsChannels } from '../../../shared/installers/held-builds.ts'
import { service } from '../../frame/hub.ts'
import type { Feature } from '../../frame/hub.ts'
import { partLog } from '../../frame/logs/logs.ts'
import { runToEnd } from '../../processes/run.ts'
import { findProgramsOf } from './programs-of-folder.ts'

const log = partLog('heldBuilds')

export interface HeldBuilds {
  /** To be called after every removal that has left files. */
  note(build: Omit<HeldBuild, 'programs'>): Promise<void>
}

export const heldBuilds = service<HeldBuilds>('held builds')

interface HeldBuildsOptions {
  findPrograms(folder: string): Promise<string[]>
  tell(build: HeldBuild): void
}

export function makeHeldBuilds({ findPrograms, tell }: HeldBuildsOptions): HeldBuilds {
  const noted = new Set<string>()
  const told = new Set<string>()
  return {
    async note(build) {
      const { controlId, folder } = build
      if (told.has(controlId)) return
      const isFirst = !noted.has(controlId)
      noted.add(controlId)
      const programs = await findPrograms(folder)
      log.debug('note', { ...build, programs })
      // Probably a virus scanner, which releases the files long before the next attempt.
      if (isFirst && programs.length === 0) return
      told.add(controlId)
      tell({ ...build, programs })
    },
  }
}

export const heldBuildsFeature: Feature = {
  name: 'held builds',
  channels: [HeldBuildsChannels],
  start({ bridge, machine, provide }) {
    const publisher = bridge.makePublisher(HeldBuildsChannels.held)
    const findPrograms = (folder: string) => findProgramsOf(folder, machine, runToEnd)
    provide(heldBuilds, makeHeldBuilds({ findPrograms, tell: publisher.sendToAll }))
  },
}

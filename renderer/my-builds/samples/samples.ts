/** Makes an installed build from a short description, for the gallery and for tests. */
import type { ProgressSmartBuild } from '../../../shared/installers/smart-build-stores.ts'
import { makeKnown } from '../../installation/samples/make-known.ts'
import type { Sample as CardSample } from '../../installation/samples/make-known.ts'
import type { InstalledBuild } from '../../installation-orchestration/installation-orchestration.ts'
import { makeMyBuild } from '../my-build.ts'
import type { Host, MyBuild } from '../my-build.ts'

export const windows: Host = { platform: 'win32', arch: 'x64' }

export interface MyBuildSample extends Pick<CardSample, 'target' | 'version' | 'isSmart' | 'sizeGB'> {
  /** The name of the build, and the id of the build and its control. */
  build: string
  state?: InstalledBuild['state']
  installedAt?: string
  platformId?: number
  savedProgress?: ProgressSmartBuild
  isQueued?: boolean
  isOnConsole?: boolean
  isReplaced?: boolean
  isDeleted?: boolean
}

const idle = { installing: false, preparing: false, uninstalling: false, verifying: false }

export function makeSample({
  build: name,
  state = 'ready',
  platformId = 1,
  ...sample
}: MyBuildSample): MyBuild {
  const { installation } = makeKnown({ ...sample, id: name, build: name, state })
  const { controlReference, current } = installation
  const { build, version, binding, folder, isSmart } = current!
  const { controlId } = binding
  const isRunning = state === 'playing'
  const running = { isRunning, isRunningMultiInstance: isRunning }
  const installationDate = Date.parse(sample.installedAt ?? '') || 0
  const own = { ...binding, criteria: { ...binding.criteria, installationDate } }
  const control = {
    reference: controlReference!,
    binding: own,
    isGoing: false,
    isReplaced: sample.isReplaced ?? false,
    oldBinding: null,
    smartBuildBinding: isSmart ? ({ id: controlId, progress: sample.savedProgress ?? null } as never) : null,
    oldSmartBuildBinding: null,
  }
  const installed: InstalledBuild = {
    state,
    folder,
    before: null,
    toPlay: own,
    isOnConsole: sample.isOnConsole ?? false,
    tree: {
      own: { ...idle, ...running, controlId, control: null, progressShortSummary: null },
      parent: null,
      children: [],
    },
    smartState: {
      ...running,
      controlId,
      downloading: false,
      uninstalling: false,
      staging: false,
      onqueue: sample.isQueued ?? false,
      verify: false,
      repair: false,
      localCacheAvailability: true,
    },
  }
  const sizeBytes = (sample.sizeGB ?? 12.4) * 1024 ** 3
  const { isDeleted = false } = sample
  const facts = { control, build: { ...build, platform_id: platformId }, version, isDeleted, sizeBytes }
  return makeMyBuild(facts, installed, windows)
}

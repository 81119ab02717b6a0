/** What follows once the hub has brought a build by itself. */
import { BuildTargetHelper } from '../../../shared/api/builds/build-target.ts'
import type { PlatformArch } from '../../../shared/api/builds/build-target.ts'
import type { Track } from '../../../shared/api/tracks/records.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'
import { controlBindingProxy } from '../../foundation/proxies/proxies.ts'
import { notifyInstallFinish } from '../../foundation/overlay/overlay.ts'
import type { BuildOrder } from '../engine/build-job.ts'
import { findReference } from '../engine/references.ts'
import type { BuildBinding } from '../installed/mirrors.ts'

export interface UpdatedBuild {
  /** What the member knows the build by. */
  label: string
  track: Track
  gameInfo: BuildOrder['gameInfo']
  binding: BuildBinding
  /** For whoever plays it here or brings it to a devkit: each takes the builds of its own platform. */
  target: PlatformArch
}

/** Tells each build that has come by itself and can be used. */
export const autoDeployPlayEvents = new BaseAppEvent<{ installation: UpdatedBuild }>()

type End = Pick<UpdatedBuild, 'label' | 'track' | 'gameInfo'>

export async function handleAutoUpdateFinish({ label, track, gameInfo }: End): Promise<void> {
  notifyInstallFinish(label)
  // The member may have removed it meanwhile, or chosen another build.
  const reference = await findReference({ type: 'track', trackId: track.id })
  const binding = reference && (await controlBindingProxy.getByControlId(reference.controlId))
  if (!binding) return
  const installed = binding as BuildBinding
  const target = BuildTargetHelper.toPlatformArch(installed.criteria.target)
  autoDeployPlayEvents.emit('installation', { label, track, gameInfo, binding: installed, target })
}

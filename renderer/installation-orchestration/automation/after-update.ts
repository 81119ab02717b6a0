/** What happens after an automatic update. */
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
  /** The game and version, as shown to the member. */
  label: string
  track: Track
  gameInfo: BuildOrder['gameInfo']
  binding: BuildBinding
  /** Each subscriber handles only the platforms that it can play or deploy. */
  target: PlatformArch
}

/** Emitted when an automatic update is complete and its build can be used. */
export const autoDeployPlayEvents = new BaseAppEvent<{ installation: UpdatedBuild }>()

type End = Pick<UpdatedBuild, 'label' | 'track' | 'gameInfo'>

export async function handleAutoUpdateFinish({ label, track, gameInfo }: End): Promise<void> {
  notifyInstallFinish(label)
  // By now the member may have removed the build or chosen another one.
  const reference = await findReference({ type: 'track', trackId: track.id })
  const binding = reference && (await controlBindingProxy.getByControlId(reference.controlId))
  if (!binding) return
  const installed = binding as BuildBinding
  const target = BuildTargetHelper.toPlatformArch(installed.criteria.target)
  autoDeployPlayEvents.emit('installation', { label, track, gameInfo, binding: installed, target })
}

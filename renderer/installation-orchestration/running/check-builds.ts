/** Verifies and repairs installed builds. */
import { isLeft, left, right } from '../../../shared/core/result.ts'
import type { Result } from '../../../shared/core/result.ts'
import type { EngineMember } from '../engine/diagnostics.ts'
import { isDriveAway } from '../engine/installers.ts'
import { forgetPause } from '../engine/memory.ts'
import { makeAdditionalData } from '../engine/orders.ts'
import { DRIVE_IS_AWAY } from '../engine/refusals.ts'
import { reportTo } from '../../foundation/logging/page-logger.ts'
import { downloadManagerProxy, smartBuildManagerProxy } from '../../foundation/proxies/proxies.ts'
import type { BuildBinding } from '../installed/mirrors.ts'
import { fetchManifestWithLocalAsPriority } from './saved-manifest.ts'

type Checked = Promise<Result<unknown, null>>

export interface RepairOrder {
  binding: BuildBinding
  /** Describes the build. Stored with the repair's progress. */
  additionalData?: Record<string, string>
}

function answer(step: string, begun: Result<unknown, unknown>): Result<unknown, null> {
  if (!isLeft(begun)) return right(null)
  reportTo(`[ActionApi] / ${step}`)(begun.left)
  return begun
}

export async function verifyBuild({ binding }: { binding: BuildBinding }, member: EngineMember): Checked {
  const { controlId, criteria } = binding
  if (await isDriveAway(controlId)) return left(DRIVE_IS_AWAY)
  if (criteria.base.type === 'smartbuild')
    return right(await smartBuildManagerProxy.addVerifyJob(controlId).then(() => null))
  const found = await fetchManifestWithLocalAsPriority(binding, member)
  if (isLeft(found)) return answer('doVerify', found)
  return answer('doVerify', await downloadManagerProxy.verify({ controlId, manifest: found.right }))
}

export async function repairBuild({ binding, additionalData }: RepairOrder, member: EngineMember): Checked {
  const { controlId, criteria } = binding
  forgetPause(controlId)
  if (await isDriveAway(controlId)) return left(DRIVE_IS_AWAY)
  const { base, namespace = member.namespace } = criteria
  if (base.type === 'smartbuild')
    return right(await smartBuildManagerProxy.addRepairJob(controlId).then(() => null))
  const found = await fetchManifestWithLocalAsPriority(binding, member)
  if (isLeft(found)) return answer('doRepair', found)
  const begun = await downloadManagerProxy.repair({
    controlId,
    manifest: found.right,
    additionalData: makeAdditionalData('repair', additionalData),
    runtimeDependencies: { namespace, buildId: base.buildInfoId ?? found.right.buildId },
  })
  return answer('doRepair', begun)
}

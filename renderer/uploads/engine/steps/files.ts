/** Asks the studio how many of a build's files have arrived. */
import { BuildInfoStatusEnum } from '../../../../shared/api/build-info/records.ts'
import { SmartBuildInfoStatusEnum } from '../../../../shared/api/smart-builds/records.ts'
import { sleep } from '../../../../shared/core/clock.ts'
import type { Clock } from '../../../../shared/core/clock.ts'
import { mapRight, right, rightOrNull } from '../../../../shared/core/result.ts'
import type { OfGame } from '../../../foundation/backend/backend.ts'
import type { Reply } from '../../../page-shell/data/calls/in-bulk.ts'
import {
  fetchBuildInfoStatusWithRetry,
  getSmartBuildManifestStatus,
} from '../../../page-shell/data/calls/manifests.ts'
import type { UploadKind } from '../upload-records.ts'
import { isOutOfReach, isUnanswered } from '../../../page-shell/data/calls/studio-reach.ts'

type Arrival = 'there' | 'coming' | 'expected' | 'missing'

const arrivals: Partial<Record<string, Arrival>> = {
  [BuildInfoStatusEnum.AVAILABLE]: 'there',
  [SmartBuildInfoStatusEnum.BUILD_READY]: 'there',
  [BuildInfoStatusEnum.UPLOADING]: 'coming',
  [SmartBuildInfoStatusEnum.BUILD_UPLOADING]: 'coming',
  [SmartBuildInfoStatusEnum.BUILD_NOT_READY]: 'expected',
}

interface BuildOfKind extends OfGame {
  buildId: string
  type: UploadKind
}

/**
 * Is a Left only while the studio cannot be reached. A refusal counts as "missing": the studio may refuse to answer
 * for a build without files.
 */
async function readArrival({ type, ...build }: BuildOfKind): Promise<Reply<Arrival>> {
  const status: Reply<string | undefined> =
    type === 'smartbuild'
      ? mapRight(await getSmartBuildManifestStatus(build), ({ status_string }) => status_string)
      : mapRight(await fetchBuildInfoStatusWithRetry(build), (info) => info?.status)
  return isUnanswered(status)
    ? (status as Reply<Arrival>)
    : right(arrivals[rightOrNull(status) ?? ''] ?? 'missing')
}

const STATUS_PAUSE_MS = 2000

interface Patience {
  clock: Clock
  signal?: AbortSignal
  patienceMs?: number
  /** All files were sent. Then we wait for as long as the studio says that it is still processing them. */
  areSent?: boolean
}

/**
 * Null when the studio gives no answer: the files may all be there. With `patienceMs`, waits until the studio can be
 * reached.
 */
export async function waitForBuildStatusAvailable(
  build: BuildOfKind,
  { clock, signal, patienceMs = 0, areSent = false }: Patience,
): Promise<Arrival | null> {
  let end = clock.now() + patienceMs
  while (true) {
    const reply = await readArrival(build)
    const arrival = rightOrNull(reply)
    if (isOutOfReach(reply) || (areSent && arrival === 'coming')) end = clock.now() + patienceMs
    // Right after the last file was sent, the studio may report no files for a moment.
    const isFinal = arrival
      ? arrival === 'there' || (arrival === 'missing' && !areSent)
      : !isOutOfReach(reply)
    if (isFinal || clock.now() >= end || signal?.aborted) return arrival
    await sleep(STATUS_PAUSE_MS, clock, signal)
  }
}

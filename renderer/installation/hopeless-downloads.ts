import type { Unsubscribe } from '../../shared/core/events.ts'
import { reportTo } from '../foundation/logging/page-logger.ts'
import type { IdenticalBuildLayer } from '../installation-orchestration/installation-orchestration.ts'
import { installationErrorMap } from './error-map.ts'
import { isNotEnoughSpace, isRefusal } from './install-errors.ts'

type Layer = Pick<IdenticalBuildLayer, 'actionApis' | 'controlBindingTracker'>

/**
 * Pauses downloads that cannot succeed: the drive is full, or the studio refuses the files. Otherwise the downloader
 * would retry for ever. The member can resume the download later.
 */
export const pauseHopelessDownloads = ({ actionApis, controlBindingTracker }: Layer): Unsubscribe =>
  installationErrorMap.events.subscribe('change', ({ controlId, errors }) => {
    const latest = errors?.at(-1)
    const binding = controlBindingTracker.getById(controlId)
    const isRefused = latest !== undefined && isRefusal(latest)
    if (!latest || !binding || !(isRefused || isNotEnoughSpace(latest))) return
    actionApis.doPause({ binding, isRefused }).catch(reportTo('[installation] / pause'))
  })

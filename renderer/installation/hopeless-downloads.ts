import type { Unsubscribe } from '../../shared/core/events.ts'
import { reportTo } from '../foundation/logging/page-logger.ts'
import type { IdenticalBuildLayer } from '../installation-orchestration/installation-orchestration.ts'
import { installationErrorMap } from './error-map.ts'
import { isNotEnoughSpace, isRefusal } from './install-errors.ts'

type Layer = Pick<IdenticalBuildLayer, 'actionApis' | 'controlBindingTracker'>

/**
 * The downloader would fetch what it cannot store, or is refused, again and again, and the card would promise an end that
 * never comes. Once there is room, or the studio gives the files out again, the member lets the download go on.
 */
export const pauseHopelessDownloads = ({ actionApis, controlBindingTracker }: Layer): Unsubscribe =>
  installationErrorMap.events.subscribe('change', ({ controlId, errors }) => {
    const latest = errors?.at(-1)
    const binding = controlBindingTracker.getById(controlId)
    const isRefused = latest !== undefined && isRefusal(latest)
    if (!latest || !binding || !(isRefused || isNotEnoughSpace(latest))) return
    actionApis.doPause({ binding, isRefused }).catch(reportTo('[installation] / pause'))
  })

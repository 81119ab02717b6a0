import type { Unsubscribe } from '../../shared/core/events.ts'
import { reportTo } from '../foundation/logging/page-logger.ts'
import type { IdenticalBuildLayer } from '../installation-orchestration/installation-orchestration.ts'
import { installationErrorMap } from './error-map.ts'
import { isNotEnoughSpace } from './install-errors.ts'

type Layer = Pick<IdenticalBuildLayer, 'actionApis' | 'controlBindingTracker'>

/**
 * The downloader would fetch what it cannot store again and again, and the card would promise an end that never comes.
 * Once there is room, the member lets the download go on.
 */
export const pauseWhenDriveIsFull = ({ actionApis, controlBindingTracker }: Layer): Unsubscribe =>
  installationErrorMap.events.subscribe('change', ({ controlId, errors }) => {
    const latest = errors?.at(-1)
    const binding = controlBindingTracker.getById(controlId)
    if (!latest || !binding || !isNotEnoughSpace(latest)) return
    actionApis.doPause({ binding }).catch(reportTo('[installation] / pause'))
  })

import { sleep } from '../../../shared/core/clock.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { ExtendedFetchErrorsHelper } from '../../../shared/request/failures.ts'
import type { ExtendedFetchErrors } from '../../../shared/request/failures.ts'
import { is5xx, StatusCodes } from '../../../shared/request/status-codes.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useChosenDevices } from '../../page-shell/data/devices.ts'
import { t } from '../../texts/texts.ts'
import { nameOfTarget, onPlatform } from './targets.ts'
import type { Target } from './targets.ts'

const PATIENCE_MS = 10_000

/** The backend has said no. Without a network, or while it is down, it says nothing. */
const isRefusal = (failure: ExtendedFetchErrors): boolean =>
  failure.load.sign === 'MissingSessionError' ||
  (ExtendedFetchErrorsHelper.isHTTPError(failure) && !is5xx(failure.load.data.code))

/**
 * Reads a target again right before a build goes there: colleagues may have given its address to another devkit, or
 * taken devkits out of the group. Without an answer, the build goes where the page knows the target to be.
 */
export function useFindNow(platformId: number) {
  const { fetchData } = useChosenDevices()
  const { namespace } = useMember()
  const notify = useNotify()

  /** Null once the member was told that nothing can go there. */
  return async function findNow(known: Target): Promise<Target | null> {
    const { type } = known
    const { id } = type === 'device' ? known.device : known.group
    const answer = await Promise.race([
      fetchData({ namespace, chosen: { type, id } }),
      sleep(PATIENCE_MS).then(() => null),
    ])
    if (!answer || (isLeft(answer) && !isRefusal(answer.left))) return known
    if (isLeft(answer)) {
      if (ExtendedFetchErrorsHelper.matchHTTPError(answer.left, StatusCodes.NOT_FOUND))
        notify.warn(`“${nameOfTarget(known)}” is no longer registered`)
      else notify.failure(answer.left)
      return null
    }
    const devices = onPlatform(answer.right, platformId)
    const [device] = devices
    if (device) return type === 'device' ? { type, device } : { ...known, devices }
    notify.warn(t('InstallationView.dialog.deployTo.noDevicesInGroup'))
    return null
  }
}

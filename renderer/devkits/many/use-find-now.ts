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

/**
 * True if the backend has refused the request. Without a network, or while the backend is down, nothing was refused.
 */
const isRefusal = (failure: ExtendedFetchErrors): boolean =>
  failure.load.sign === 'MissingSessionError' ||
  (ExtendedFetchErrorsHelper.isHTTPError(failure) && !is5xx(failure.load.data.code))

/**
 * Reads a target again right before a deploy, since other members may have given its address to another devkit or
 * changed the group. Without an answer, the build goes to the devkits that the page knows.
 */
export function useFindNow(platformId: number) {
  const { fetchData } = useChosenDevices()
  const { namespace } = useMember()
  const notify = useNotify()

  /** Resolves to null if there is no devkit to deploy to. The member has been notified then. */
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

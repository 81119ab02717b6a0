import { useAppSettings, useSpeedTestInit } from '../../foundation/state/state.ts'
import { useRedirectManager } from '../links/links.ts'
import { useUserActivityLogger } from './activity-log.ts'
import { useNetworkError } from './call-log.ts'
import { useLaunchEvent } from './launch.ts'

/** What runs beside every screen, signed in or not. Draws nothing. */
export function PageServices(): null {
  useNetworkError()
  useLaunchEvent()
  useUserActivityLogger()
  useSpeedTestInit()
  useRedirectManager()
  // Read early, so that no screen before the hub's pages shows only because they are unread.
  useAppSettings()
  return null
}

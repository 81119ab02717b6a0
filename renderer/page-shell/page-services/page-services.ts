import { useAppSettings, useSpeedTestInit } from '../../foundation/state/state.ts'
import { useRedirectManager } from '../links/links.ts'
import { useUserActivityLogger } from './activity-log.ts'
import { useNetworkError } from './call-log.ts'
import { useLaunchEvent } from './launch.ts'

/** Runs beside every screen, signed in or not. Renders nothing. */
export function PageServices(): null {
  useNetworkError()
  useLaunchEvent()
  useUserActivityLogger()
  useSpeedTestInit()
  useRedirectManager()
  // Loads the settings early. Otherwise the update screen would appear just because they aren't loaded yet.
  useAppSettings()
  return null
}

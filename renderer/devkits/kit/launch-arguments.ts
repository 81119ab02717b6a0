import { isRight } from '../../../shared/core/result.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { argumentsOf, useInstallationEngine } from '../../installation/installation.ts'
import type { DevkitPartProps } from '../../installation/installation.ts'

/**
 * Finds the launch arguments for a card's build: those that the card shows, otherwise the build's own. If they cannot
 * be read, it shows `warning`, and the build is sent or started without arguments.
 */
export function useLaunchArguments({ installation, launchArguments }: DevkitPartProps) {
  const engine = useInstallationEngine()
  const notify = useNotify()
  return async function findLaunchArguments(
    warning = 'Cannot get default launch arguments, playing without it',
  ): Promise<string | undefined> {
    const build = installation.current?.toPlay
    if (launchArguments.text !== '' || !build) return launchArguments.text
    const found = await engine?.studio.fetchLaunchArguments(build.binding, argumentsOf(build))
    if (found && isRight(found)) return found.right
    notify.warn(warning)
    return undefined
  }
}

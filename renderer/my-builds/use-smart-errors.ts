import { useEffect, useEffectEvent } from 'react'

import type { SmartBuildError } from '../../shared/installers/smart-build-channels.ts'
import { useEqual } from '../foundation/hooks/hooks.ts'
import { reportTo } from '../foundation/logging/page-logger.ts'
import { useNotify } from '../foundation/overlay/overlay.ts'
import { tellSmartError, useInstallationEngine } from '../installation/installation.ts'
import type { MyBuild } from './my-build.ts'

const controlIdOf = ({ control }: MyBuild) => control.binding.controlId

/**
 * Shows errors of smart builds as messages, because the table can't: the row of a failed download disappears, and a
 * failed check leaves no trace in its row.
 */
export function useSmartErrors(builds: readonly MyBuild[]): void {
  const engine = useInstallationEngine()
  const notify = useNotify()
  const controlIds = useEqual(builds.filter(({ control }) => control.smartBuildBinding).map(controlIdOf))
  const tell = useEffectEvent((controlId: string, error: SmartBuildError) => {
    const failed = builds.find((my) => controlIdOf(my) === controlId)
    if (engine)
      tellSmartError({ notify, engine }, error, failed?.build).catch(reportTo('[myBuilds] / diagnostic'))
  })
  const watch = engine?.news.smartError
  useEffect(() => {
    if (!watch) return
    const stops = controlIds.map((id) => watch(id, (error) => tell(id, error)))
    return () => stops.forEach((stop) => stop())
  }, [watch, controlIds])
}

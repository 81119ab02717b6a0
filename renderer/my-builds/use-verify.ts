import { useNotify } from '../foundation/overlay/overlay.ts'
import { buildLabel, tellRefusal, useInstallationEngine } from '../installation/installation.ts'
import type { MyBuild } from './my-build.ts'

/** Several builds may be checked at once, so each refusal names its own. */
export function useVerify() {
  const engine = useInstallationEngine()
  const notify = useNotify()
  return async ({ control, build }: MyBuild): Promise<void> => {
    const begun = await engine?.actionApis.doVerify(control)
    if (begun) tellRefusal({ notify }, `${buildLabel(build)} cannot be verified`, begun)
  }
}

import { useNotify } from '../foundation/overlay/overlay.ts'
import { buildLabel, tellRefusal, useInstallationEngine } from '../installation/installation.ts'
import type { MyBuild } from './my-build.ts'

/** Verifies a build. An error names the build, since several may be verified at once. */
export function useVerify() {
  const engine = useInstallationEngine()
  const notify = useNotify()
  return async ({ control, build }: MyBuild): Promise<void> => {
    const begun = await engine?.actionApis.doVerify(control)
    if (begun) tellRefusal({ notify }, `${buildLabel(build)} cannot be verified`, begun)
  }
}

import { DesktopChecker } from '../foundation/platforms/platforms.ts'
import { useHomeFeatureFlags } from '../page-shell/data/tenant.ts'
import { AnalyzeCrash } from '../page-shell/frame/places.ts'
import { useIsFilled } from '../page-shell/page-feature.tsx'

/** Whether the hub has an assistant that can analyze crashes, and the member may use it. */
export function useCanAnalyze(): boolean {
  const isThere = useIsFilled(AnalyzeCrash)
  return useHomeFeatureFlags().own.kelvo_ai_assistant === true && isThere && DesktopChecker.isDesktopApp()
}

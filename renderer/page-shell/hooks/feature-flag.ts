import { useAppVars } from '../../foundation/bridge/app-vars.ts'

/** Features that were still experimental when this hub was built. */
export const useFeatureFlag = () => ({
  isEnabledFeatureMultipleDevice: useAppVars().vars.DIRECTIVE_ENABLE_FEATURE_MULTIPLE_DEVICE,
})

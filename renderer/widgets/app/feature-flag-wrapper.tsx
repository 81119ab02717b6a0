import type { ReactNode } from 'react'
import { Navigate } from 'react-router'

interface FeatureFlagWrapperProps {
  isLoadingFeatureFlag?: boolean
  isEnabled?: boolean
  redirectTo?: string
  children?: ReactNode
}

/** Guards a route: nothing shows until the flags are known, and a feature that is off leads elsewhere. */
export function FeatureFlagWrapper(props: FeatureFlagWrapperProps) {
  const { isLoadingFeatureFlag, isEnabled, redirectTo = '/error/404', children } = props
  if (isLoadingFeatureFlag) return null
  return isEnabled ? children : <Navigate to={redirectTo} replace />
}

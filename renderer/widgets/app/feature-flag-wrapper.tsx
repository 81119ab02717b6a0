import type { ReactNode } from 'react'
import { Navigate } from 'react-router'

interface FeatureFlagWrapperProps {
  isLoadingFeatureFlag?: boolean
  isEnabled?: boolean
  redirectTo?: string
  children?: ReactNode
}

/** Guards a route. Shows nothing until the feature flags have loaded, and redirects when the feature is disabled. */
export function FeatureFlagWrapper(props: FeatureFlagWrapperProps) {
  const { isLoadingFeatureFlag, isEnabled, redirectTo = '/error/404', children } = props
  if (isLoadingFeatureFlag) return null
  return isEnabled ? children : <Navigate to={redirectTo} replace />
}

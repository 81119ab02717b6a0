import clsx from 'clsx'

import { useAppVars } from '../../../foundation/bridge/app-vars.ts'
import { DEFAULT_GAME_BRANDING } from '../../../foundation/customization/customization.tsx'
import squareLogo from './kelvo-logo-square.svg'
import styles from './kelvo-logo-with-tag.module.css'

type Environment = 'DEV' | 'STG'

/** Determined by the first part of the backend's host name. Production has no tag. */
function getEnvironment(backendUrl: string): Environment | null {
  if (backendUrl.startsWith('https://develop.')) return 'DEV'
  if (backendUrl.startsWith('https://staging.')) return 'STG'
  return null
}

/** Shows developers of the hub which backend they are using. */
export function EnvironmentTag() {
  const environment = getEnvironment(useAppVars().vars.NIMBREL_BASE_URL)
  return environment && <span className={clsx(styles.tag, styles[environment])}>{environment}</span>
}

interface KelvoLogoWithTagProps {
  className?: string
  isSquare?: boolean
}

export const KelvoLogoWithTag = ({ className, isSquare = false }: KelvoLogoWithTagProps) => (
  <span className={clsx(styles.logo, isSquare && styles.square, className)}>
    <img src={isSquare ? squareLogo : DEFAULT_GAME_BRANDING.brandImage} alt="Kelvo Logo" />
    <EnvironmentTag />
  </span>
)

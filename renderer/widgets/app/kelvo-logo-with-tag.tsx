/*
 * Renders the logo, square or from the default branding, and next to it a tag when the backend is
 * not production. The tag's text comes from the backend's address in the app's variables and also
 * picks its colour class.
 */
import clsx from 'clsx'

import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { DEFAULT_GAME_BRANDING } from '../../foundation/customization/customization.tsx'
import squareLogo from './kelvo-logo-square.svg'
import styles from './kelvo-logo-with-tag.module.css'

type Environment = 'DEV' | 'STG'

/** By the first label of the backend's host. Production has no tag. */
function getEnvironment(backendUrl: string): Environment | null {
  if (backendUrl.startsWith('https://develop.')) return 'DEV'
  if (backendUrl.startsWith('https://staging.')) return 'STG'
  return null
}

interface KelvoLogoWithTagProps {
  className?: string
  isSquare?: boolean
}

export function KelvoLogoWithTag({ className, isSquare = false }: KelvoLogoWithTagProps) {
  // A hook, so it has to run on each render, before any condition.
  const environment = getEnvironment(useAppVars().vars.NIMBREL_BASE_URL)
  return (
    <span className={clsx(styles.logo, isSquare && styles.square, className)}>
      <img src={isSquare ? squareLogo : DEFAULT_GAME_BRANDING.brandImage} alt="Kelvo Logo" />
      {environment && <span className={clsx(styles.tag, styles[environment])}>{environment}</span>}
    </span>
  )
}

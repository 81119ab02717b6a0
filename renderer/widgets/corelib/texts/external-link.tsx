import type { ReactNode } from 'react'
import { Link } from 'react-router'

interface ExternalLinkProps {
  children?: ReactNode
  /** A route of the page, or a full address with `isExternal`. */
  to: string
  className?: string
  /** Opens the link in the system's browser. */
  isExternal?: boolean
}

export const ExternalLink = ({ children, to, className, isExternal = false }: ExternalLinkProps) =>
  isExternal ? (
    <a href={to} target="_blank" rel="noreferrer" className={className}>
      {children}
    </a>
  ) : (
    <Link to={to} className={className}>
      {children}
    </Link>
  )

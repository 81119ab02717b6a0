import type { ReactNode } from 'react'

import { Badge, BadgeType } from '../../widgets/screen/screen.ts'

interface DevkitBadgeProps {
  /** Green, for a devkit that is ready for use. */
  isGood?: boolean
  children: ReactNode
}

export const DevkitBadge = ({ isGood = false, children }: DevkitBadgeProps) => (
  <Badge type={isGood ? BadgeType.success : BadgeType.default}>{children}</Badge>
)

/** The connection between a devkit and this machine. */
export type Connection = 'connecting' | 'disconnecting' | 'connected' | 'none'

const connectionBadges: Record<Exclude<Connection, 'connecting'>, ReactNode> = {
  disconnecting: <DevkitBadge>Disconnecting...</DevkitBadge>,
  connected: <DevkitBadge isGood>Connected</DevkitBadge>,
  none: <DevkitBadge>Not Connected</DevkitBadge>,
}

interface ConnectionBadgeProps {
  connection: Connection
  /** The text while the devkit is being connected. */
  connecting?: string | undefined
}

export const ConnectionBadge = ({ connection, connecting = 'Connecting' }: ConnectionBadgeProps) =>
  connection === 'connecting' ? <DevkitBadge>{connecting}</DevkitBadge> : connectionBadges[connection]

export const DefaultBadge = () => <DevkitBadge>Default</DevkitBadge>

interface StateBadgesProps extends ConnectionBadgeProps {
  isDefault: boolean
  isSettingDefault: boolean
}

/** Shown on the card of a devkit. */
export const StateBadges = ({ isDefault, isSettingDefault, ...connection }: StateBadgesProps) => (
  <>
    {isSettingDefault && <DevkitBadge isGood>Setting to Default...</DevkitBadge>}
    <ConnectionBadge {...connection} />
    {isDefault && <DefaultBadge />}
  </>
)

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

const connectionBadges: Record<Connection, ReactNode> = {
  connecting: <DevkitBadge>Connecting</DevkitBadge>,
  disconnecting: <DevkitBadge>Disconnecting...</DevkitBadge>,
  connected: <DevkitBadge isGood>Connected</DevkitBadge>,
  none: <DevkitBadge>Not Connected</DevkitBadge>,
}

export const ConnectionBadge = ({ connection }: { connection: Connection }) => connectionBadges[connection]

export const DefaultBadge = () => <DevkitBadge>Default</DevkitBadge>

interface StateBadgesProps {
  connection: Connection
  isDefault: boolean
  isSettingDefault: boolean
}

/** Shown on the card of a devkit. */
export const StateBadges = ({ connection, isDefault, isSettingDefault }: StateBadgesProps) => (
  <>
    {isSettingDefault && <DevkitBadge isGood>Setting to Default...</DevkitBadge>}
    <ConnectionBadge connection={connection} />
    {isDefault && <DefaultBadge />}
  </>
)

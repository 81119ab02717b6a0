import './table.css'
import type { ReactNode } from 'react'

import { getLocalTimeZone } from '../../../foundation/dates/dates.ts'
import { InfoCircleIcon } from '../../../icons/core/core-icons.ts'
import { Text } from '../texts/text.tsx'

/** Shown beside a column's title. */
export const InfoTableHeader = ({ children }: { children?: ReactNode }) => (
  <span className="infoTableHeader">{children}</span>
)

/** Shows the time zone of the column's dates. */
export const TimeZoneTooltip = () => (
  <Text tooltipText={getLocalTimeZone()}>
    <span tabIndex={0} role="img" aria-label="Time zone">
      <InfoCircleIcon size={14} />
    </span>
  </Text>
)

import {
  COMMON_FORMAT_DATE,
  COMMON_FORMAT_TIMESTAMP_AM_PM,
  formatDate,
} from '../../foundation/dates/dates.ts'
import { Text } from '../../widgets/screen/screen.ts'

/** Shows the date. The tooltip contains the time. */
export const Day = ({ time }: { time: string }) => (
  <Text tooltipText={formatDate(time, COMMON_FORMAT_TIMESTAMP_AM_PM)}>
    {formatDate(time, COMMON_FORMAT_DATE) || '-'}
  </Text>
)

import { useEffectEvent, useLayoutEffect, useMemo, useState } from 'react'

import { formatDate } from '../../foundation/dates/dates.ts'
import { useWindowSize } from '../../foundation/hooks/hooks.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useGameCrashGraph } from '../../page-shell/data/replies/events.ts'
import { t } from '../../texts/texts.ts'
import { BarChart, FailedState, LoadingState } from '../../widgets/screen/screen.ts'
import { countBars, intervalOf, sumInBars } from './crash-bars.ts'
import styles from './report.module.css'

interface PlaytestCrashGraphProps {
  gameId: string
  playtestId: string
  startTime: string
  endTime: string
}

/** No left margin, so that the bars align with the page's text. */
const margins = { top: 10, right: 20, bottom: 24, left: 0 }

/** Shows the playtest's crashes over time. */
export function PlaytestCrashGraph({ gameId, playtestId, startTime, endTime }: PlaytestCrashGraphProps) {
  const { namespace } = useMember()
  const { width } = useWindowSize()
  const { data, error, fetchData } = useGameCrashGraph()
  const [answeredAt, setAnsweredAt] = useState('')
  const count = countBars(width)
  const { bars, isInDays } = useMemo(
    () => sumInBars(data?.result.values ?? null, { startTime, endTime }, count),
    [data, startTime, endTime, count],
  )

  function read() {
    const interval = intervalOf({ startTime, endTime })
    void fetchData(
      { namespace, gameId, playtestId, from: startTime, to: endTime, interval },
      { keepsData: true, onSuccess: () => setAnsweredAt(new Date().toISOString()) },
    )
  }
  const readAnew = useEffectEvent(read)
  // Resizing the window also reads the crashes again, since some arrive late.
  useLayoutEffect(() => readAnew(), [fetchData, namespace, gameId, playtestId, startTime, endTime, width])

  const label = t('data.label.crash')
  return (
    <div className={styles.graph}>
      {error ? (
        <FailedState error={error.error} label={label} onRefresh={read} />
      ) : data ? (
        <BarChart
          chartName="crashGraph"
          time={`${answeredAt} ${width}`}
          dataset={{
            name: t('crashGraph.title'),
            data: bars,
            color: 'var(--icon-quiet)',
          }}
          margins={margins}
          yLabel={label}
          xAxisFormat={(time) => formatDate(time, isInDays ? 'DD MMM' : 'hh:mm A')}
          yAxisFormat={(value) => String(Math.ceil(value))}
        />
      ) : (
        <LoadingState />
      )}
    </div>
  )
}

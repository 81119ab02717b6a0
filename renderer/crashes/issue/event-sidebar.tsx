import clsx from 'clsx'
import { useEffect, useEffectEvent, useRef, useState } from 'react'

import type { Event } from '../../../shared/api/crash-events/records.ts'
import { sliceUUID } from '../../../shared/text/strings.ts'
import { COMMON_FORMAT_TIMESTAMP, dayjs, formatDate } from '../../foundation/dates/dates.ts'
import { PlatformSymbol } from '../../foundation/platforms/platforms.ts'
import { CLICK_DATA_EVENTS_WEB } from '../../foundation/vocabulary/click-data.ts'
import { CalendarIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  DateRangePicker,
  getStringDateRange,
  LoadingState,
  Popup,
  SubSidebarItem,
  WindowedList,
} from '../../widgets/screen/screen.ts'
import type { DateRange, WindowedListHandle } from '../../widgets/screen/screen.ts'
import { useIssueQuery } from './issue-query.ts'
import styles from './issue.module.css'
import { ListEnd } from './list-end.tsx'
import type { IssueEvents } from './use-open-event.ts'

const USUAL_HEIGHT = 52

interface EventSidebarProps {
  events: IssueEvents
  openId: string | undefined
  onSelectEvent(event: Event): void
}

/** The list of an issue's crashes, newest first. */
export function EventSidebar({ events, openId, onSelectEvent }: EventSidebarProps) {
  const { versionId, platform } = useIssueQuery()
  const { rows, total, isFetching, error } = events
  return (
    <aside className={styles.sidebar}>
      <header className={styles.sidebarHead}>
        <b>{total ?? '-'}</b> {t('sidebar.label.events')}
        {/* The key discards dates that were selected but not applied before the version changed. */}
        <DateRangeButton key={`${versionId} ${platform}`} />
      </header>
      {isFetching && rows.length === 0 ? (
        <LoadingState />
      ) : rows.length === 0 && !error ? (
        <p className={styles.none}>{t('eventList.noEvent')}</p>
      ) : (
        <EventList events={events} openId={openId} onSelectEvent={onSelectEvent} />
      )}
    </aside>
  )
}

function EventList({ events, openId, onSelectEvent }: EventSidebarProps) {
  const box = useRef<HTMLUListElement>(null)
  const list = useRef<WindowedListHandle>(null)
  const shownId = useRef<string>(undefined)
  const showOpen = useEffectEvent(() => {
    // Only scroll when another crash opens. Otherwise the list would jump back while the member scrolls or after a
    // network loss.
    if (shownId.current === openId) return
    shownId.current = openId
    const row = events.rows.findIndex(({ id }) => id === openId)
    if (row !== -1) list.current?.scrollToRow(row)
  })
  useEffect(() => showOpen(), [openId])
  return (
    <ul ref={box} className={styles.events}>
      <WindowedList ref={list} box={box} rows={events.rows} keyOf={({ id }) => id} usualHeight={USUAL_HEIGHT}>
        {(event) => (
          <SubSidebarItem
            className={clsx(styles.item, event.id === openId && styles.isOpen)}
            isSelected={event.id === openId}
            icon={<PlatformSymbol platform={event.platform_name} size={16} />}
            title={event.build_name || sliceUUID(event.build_id, 1)}
            subtitle={formatDate(event.time_occurrence, COMMON_FORMAT_TIMESTAMP) || '-'}
            onClick={() => onSelectEvent(event)}
          />
        )}
      </WindowedList>
      <li>
        <ListEnd list={events} label={t('data.label.event')} />
      </li>
    </ul>
  )
}

/** Returns null if the URL contains no valid dates. */
function readDays(startTime: string, endTime: string): DateRange | null {
  const [start, end] = [dayjs(startTime), dayjs(endTime)]
  return start.isValid() && end.isValid() ? { start, end } : null
}

function DateRangeButton() {
  const { startTime, endTime, change } = useIssueQuery()
  const [range, setRange] = useState(() => readDays(startTime, endTime))
  const dates = `${startTime} ${endTime}`
  const [read, setRead] = useState(dates)
  const [isOpen, setIsOpen] = useState(false)
  const anchor = useRef<HTMLSpanElement>(null)
  // A link to the same issue may bring other dates.
  if (read !== dates) {
    setRead(dates)
    setRange(readDays(startTime, endTime))
  }

  function apply(days: DateRange | null) {
    setIsOpen(false)
    setRange(days)
    change(getStringDateRange(days))
  }
  return (
    <span ref={anchor} className={styles.dates}>
      <Button
        buttonVariant="link"
        buttonSize="small"
        className={clsx(!(startTime || endTime) && styles.isQuiet)}
        title="Dates"
        icon={<CalendarIcon size={16} />}
        clickData={CLICK_DATA_EVENTS_WEB.GAME_CRASH_DETAIL_DATE_FILTER}
        onClick={() => setIsOpen(!isOpen)}
      />
      {isOpen && (
        <Popup anchor={anchor} name="Dates" onClose={() => setIsOpen(false)}>
          <DateRangePicker
            disableFutureDate
            value={range}
            onSelectDateRange={setRange}
            onSubmitDateRange={() => apply(range)}
            clearDateRange={() => apply(null)}
          />
        </Popup>
      )}
    </span>
  )
}

import { useRef } from 'react'
import type { ReactElement } from 'react'

import { NotificationIcon } from '../icons/core/core-icons.ts'
import { t } from '../texts/texts.ts'
import { EmptyState, EndOfList, ThreeDotsLoading, WindowedList } from '../widgets/screen/screen.ts'
import styles from './notifications.module.css'

const USUAL_HEIGHT = 62

/** How to load older entries. */
export interface Pages {
  isLoading: boolean
  hasNext: boolean
  fetchNext(): void
}

interface NotificationListProps extends Pages {
  context: 'activity' | 'invitation'
  entries: readonly unknown[]
  /** The entries that are loaded page by page. All of them by default. */
  paged?: readonly unknown[]
  /** One card for each entry. */
  children: readonly ReactElement[]
}

/** A scrollable list that loads older entries when the member reaches its end. */
export function NotificationList(props: NotificationListProps) {
  const { context, entries, paged = entries, isLoading, hasNext, fetchNext, children } = props
  const list = useRef<HTMLUListElement>(null)
  const hasPages = paged.length > 0
  if (entries.length === 0 && !isLoading) return <NotificationEmptyState context={context} />
  return (
    <ul ref={list} className={styles.list}>
      {isLoading && !hasPages && (
        <li className={styles.loading}>
          <ThreeDotsLoading />
        </li>
      )}
      <WindowedList box={list} rows={children} keyOf={({ key }) => key!} usualHeight={USUAL_HEIGHT}>
        {(card) => card}
      </WindowedList>
      {hasPages && hasNext && (
        <li>
          {/* The key checks the end of the list again after each page: if a page has brought nothing new, the end is
             still visible, and the next page has to load. */}
          <EndOfList key={String(isLoading)} list={{ rows: paged, hasNext, fetchNext }} />
        </li>
      )}
      {!isLoading && hasPages !== hasNext && (
        <li className={styles.end}>
          <NotificationIcon size={16} />
          {t('AppComponent.notificationPanel.allNotification')}
        </li>
      )}
    </ul>
  )
}

const NotificationEmptyState = ({ context }: Pick<NotificationListProps, 'context'>) => (
  <EmptyState
    picture={<NotificationIcon size={24} />}
    title={
      <b>
        {context === 'activity'
          ? t('AppComponent.notificationPanel.noActivity')
          : t('AppComponent.notificationPanel.noInvitation')}
      </b>
    }
    message={t('AppComponent.notificationPanel.checkAgain')}
  />
)

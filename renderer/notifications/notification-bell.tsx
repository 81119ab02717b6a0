import clsx from 'clsx'
import { useRef, useState } from 'react'

import type { GameKey } from '../foundation/backend/backend.ts'
import { useAIAssistantUIState } from '../foundation/hooks/hooks.ts'
import { CLICK_DATA_EVENTS } from '../foundation/vocabulary/click-data.ts'
import { NotificationIcon } from '../icons/core/core-icons.ts'
import { useSubscribedEvent } from '../page-shell/events/events.ts'
import type { EventStream } from '../page-shell/events/events.ts'
import { BarTool } from '../page-shell/frame/top-bar.tsx'
import { t } from '../texts/texts.ts'
import { Counter, Tabs } from '../widgets/screen/screen.ts'
import { ActivityNotificationList } from './activity-list.tsx'
import { InvitationNotificationList } from './invitation-list.tsx'
import { NotificationDropdownPanel } from './notification-dropdown-panel.tsx'
import styles from './notifications.module.css'
import { NotificationEnum, useNotificationNews } from './use-news.ts'
import type { News } from './use-news.ts'

interface OfMember extends GameKey {
  userId: string
}

/** Shows the number of new entries, and opens the panel with the list. */
export function NotificationBell(member: OfMember) {
  const news = useNotificationNews(member.userId, member.gameId)
  const { updateUIState } = useAIAssistantUIState()
  const [isOpen, setIsOpen] = useState(false)
  const place = useRef<HTMLDivElement>(null)
  const count = news.counts.activity + news.counts.invitation
  const title = t('topbar.notification')

  function toggle() {
    if (!isOpen) news.lookIntoPanel()
    setIsOpen(!isOpen)
    updateUIState({ isOpen: false })
  }
  return (
    <div ref={place} className={clsx(styles.place, count === 0 && styles.isQuiet)}>
      <BarTool
        title={title}
        name={count > 0 ? `${title} ${count}` : title}
        icon={<NotificationIcon size={18} />}
        isPressed={isOpen}
        clickData={CLICK_DATA_EVENTS.GENERAL_NOTIFICATION}
        onClick={toggle}
      >
        <Counter count={count} />
      </BarTool>
      {isOpen && (
        <NotificationDropdownPanel place={place} onClose={() => setIsOpen(false)}>
          <NotificationTabs news={news} member={member} />
        </NotificationDropdownPanel>
      )}
    </div>
  )
}

/** How to load older entries. Without a connection there are none. */
const pagesOf = ({
  isLoading = false,
  hasNext = false,
  fetchNext = () => {},
}: Partial<EventStream<unknown>> = {}) => ({
  isLoading,
  hasNext,
  fetchNext,
})

function NotificationTabs({ news, member }: { news: News; member: OfMember }) {
  const { playtestEvent, userEvent } = useSubscribedEvent()
  const { activity, invitation } = NotificationEnum
  return (
    <Tabs
      activeColor="blue"
      className={styles.tabs}
      tabMenucontainerClassName={styles.tabHead}
      tabContentContainerClassName={styles.tabContent}
      localStorageKey="notification-active-tab"
      onTabActive={(id) => news.look(id === invitation ? invitation : activity)}
      tabs={[
        {
          id: activity,
          title: (
            <TabTitle name={t('AppComponent.notificationPanel.activity')} count={news.counts.activity} />
          ),
          gaClickData: CLICK_DATA_EVENTS.GENERAL_NOTIFICATION_ACTIVITY_TAB,
          content: (
            <ActivityNotificationList
              gameId={member.gameId}
              activities={news.activities}
              markAsRead={news.markAsRead}
              {...pagesOf(playtestEvent)}
            />
          ),
        },
        {
          id: invitation,
          title: (
            <TabTitle name={t('AppComponent.notificationPanel.invitation')} count={news.counts.invitation} />
          ),
          gaClickData: CLICK_DATA_EVENTS.GENERAL_NOTIFICATION_INVITATION_TAB,
          content: (
            <InvitationNotificationList invitations={news.invitations} {...member} {...pagesOf(userEvent)} />
          ),
        },
      ]}
    />
  )
}

const TabTitle = ({ name, count }: { name: string; count: number }) => (
  <>
    {name}
    <Counter count={count} />
  </>
)

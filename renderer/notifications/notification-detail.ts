import { useLocalStorage } from '../foundation/hooks/hooks.ts'

interface NotificationDetail {
  /** When the member last opened the panel, in ISO 8601. */
  lastOpened: string
}

const nameOf = (userId: string, gameId: string): string => `${userId}/${gameId}`

/** Stored on this machine, separately for each member and game. */
export function useNotificationDetail() {
  const [details, setDetails] = useLocalStorage<Readonly<Record<string, NotificationDetail>>>({
    key: 'notification-detail',
    defaultState: {},
  })
  return {
    getNotificationDetail: (userId: string, gameId: string): NotificationDetail | undefined =>
      details[nameOf(userId, gameId)],
    saveNotificationDetail: (userId: string, gameId: string, detail: NotificationDetail): void =>
      void setDetails((all) => ({ ...all, [nameOf(userId, gameId)]: detail })),
  }
}

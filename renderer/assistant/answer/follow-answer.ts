import { createContext } from 'react'

/** What happens when a member follows a link in an answer. */
interface FollowAnswer {
  /** Previews a web page that the assistant has written. */
  showPage(html: string): void
  /** Uncovers the page of the hub that a link has opened. */
  leaveForRoute(): void
}

export const FollowAnswerContext = createContext<FollowAnswer>({
  showPage: () => {},
  leaveForRoute: () => {},
})

import { createContext } from 'react'

/** Where an answer leads. */
interface FollowAnswer {
  /** Shows a page that the assistant has written. */
  showPage(html: string): void
  /** Makes room for a page of the hub. */
  leaveForRoute(): void
}

export const FollowAnswerContext = createContext<FollowAnswer>({
  showPage: () => {},
  leaveForRoute: () => {},
})

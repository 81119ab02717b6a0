import { createContext } from 'react'

interface Room {
  /** False if another button should be pressed first. Main buttons are then small and grey. */
  isNext: boolean
  /** True if something above leaves only one line. Main buttons are then small, and details are left out. */
  isSmall: boolean
}

/** How much room a part has in the middle of a card. */
export const MiddleRoom = createContext<Room>({ isNext: true, isSmall: false })

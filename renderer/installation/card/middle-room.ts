import { createContext } from 'react'

interface Room {
  /** False beside something that is to be pressed first: main buttons are small and grey there. */
  isNext: boolean
  /** Something stands above and leaves one line: main buttons are small, and whatever can is left out. */
  isSmall: boolean
}

/** What a part of a card's middle has for itself. */
export const MiddleRoom = createContext<Room>({ isNext: true, isSmall: false })

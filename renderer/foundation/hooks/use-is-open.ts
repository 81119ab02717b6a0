import { useLayoutEffect, useRef } from 'react'
import type { RefObject } from 'react'

/** For what ends later: false once the member has closed the dialog, or left the screen, that uses it. */
export function useIsOpen(): RefObject<boolean> {
  const isOpen = useRef(false)
  useLayoutEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
    }
  }, [])
  return isOpen
}

import { useLayoutEffect, useRef } from 'react'
import type { RefObject } from 'react'

/**
 * For work that ends later: false once the component has unmounted, because the member closed its dialog or left the
 * screen.
 */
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

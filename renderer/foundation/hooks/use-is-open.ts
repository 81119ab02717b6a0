import { useRef } from 'react'
import type { RefObject } from 'react'

import { useWhenGone } from './use-when-gone.ts'

/**
 * For work that ends later: false once the component has unmounted, because the member closed its dialog or left the
 * screen.
 */
export function useIsOpen(): RefObject<boolean> {
  const isOpen = useRef(true)
  useWhenGone(() => {
    isOpen.current = false
  })
  return isOpen
}

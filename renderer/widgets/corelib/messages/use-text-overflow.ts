import { useLayoutEffect, useState } from 'react'
import type { RefObject } from 'react'

import { subscribeToResize } from '../../../foundation/overlay/overlay.ts'

/** Two lines of text are higher than this, one line is not. */
const WRAPPED_HEIGHT = 30

/** Tells a one-line banner that its content has wrapped. */
export function useTextOverflow({ contentRef }: { contentRef: RefObject<HTMLElement | null> }) {
  const [isOverflowing, setIsOverflowing] = useState(false)
  useLayoutEffect(() => {
    const measure = () => setIsOverflowing((contentRef.current?.clientHeight ?? 0) >= WRAPPED_HEIGHT)
    measure()
    return subscribeToResize(measure)
  }, [contentRef])
  return { isOverflowing }
}

import { useLayoutEffect, useState } from 'react'
import type { RefObject } from 'react'

import { subscribeToResize } from '../../../foundation/overlay/overlay.ts'

/** Between the height of one and two lines of text, in pixels. */
const WRAPPED_HEIGHT = 30

/** Whether the text of a one-line banner needs a second line. */
export function useTextOverflow({ contentRef }: { contentRef: RefObject<HTMLElement | null> }) {
  const [isOverflowing, setIsOverflowing] = useState(false)
  useLayoutEffect(() => {
    const measure = () => setIsOverflowing((contentRef.current?.clientHeight ?? 0) >= WRAPPED_HEIGHT)
    measure()
    return subscribeToResize(measure)
  }, [contentRef])
  return { isOverflowing }
}

import { useLayoutEffect, useRef } from 'react'
import type { RefObject } from 'react'

/** Scrolls a list back to its first row when it answers another question, such as a search. */
export function useFromTop(box: RefObject<HTMLElement | null>, question: unknown): void {
  const answered = useRef(question)
  useLayoutEffect(() => {
    // Effects also run when a hidden page is shown again. Its lists must keep their place.
    if (answered.current === question) return
    answered.current = question
    box.current?.scrollTo({ top: 0 })
  }, [box, question])
}

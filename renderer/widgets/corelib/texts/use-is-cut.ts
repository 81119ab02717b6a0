import { useLayoutEffect, useState } from 'react'
import type { RefObject } from 'react'

/** Whether a part of the text does not fit into its element, in width or height. */
export function useIsCut(text: RefObject<HTMLElement | null>): boolean {
  const [isCut, setIsCut] = useState(false)
  useLayoutEffect(() => {
    const element = text.current
    if (!element) return
    const measure = () =>
      setIsCut(element.scrollWidth > element.clientWidth || element.scrollHeight > element.clientHeight + 1)
    measure()
    const observer = new ResizeObserver(measure)
    observer.observe(element)
    return () => observer.disconnect()
  }, [text])
  return isCut
}

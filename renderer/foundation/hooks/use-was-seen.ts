import { useCallback, useState } from 'react'

/**
 * Whether an element has scrolled into view yet, so that its content can load only then:
 *
 *   const [row, wasSeen] = useWasSeen()
 *   return <div ref={row}>…</div>
 *
 * With `aheadPx`, the element counts as seen that many pixels before it comes into view.
 */
export function useWasSeen({ aheadPx = 0 } = {}) {
  const [wasSeen, setWasSeen] = useState(false)
  const watch = useCallback(
    (element: Element | null) => {
      if (!element) return undefined
      const observer = new IntersectionObserver(
        (changes) => {
          if (!changes.some(({ isIntersecting }) => isIntersecting)) return
          setWasSeen(true)
          observer.disconnect()
        },
        { scrollMargin: `${aheadPx}px` },
      )
      observer.observe(element)
      return () => observer.disconnect()
    },
    [aheadPx],
  )
  return [watch, wasSeen] as const
}

import { useCallback, useState } from 'react'

/**
 * Whether an element has come into view, for what nobody needs before:
 *
 *   const [row, wasSeen] = useWasSeen()
 *   return <div ref={row}>…</div>
 *
 * With `aheadPx`, it counts as seen when scrolling by so much would show it.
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

import { useCallback, useState } from 'react'

/**
 * Whether an element has come into view, for what nobody needs before:
 *
 *   const [row, wasSeen] = useWasSeen()
 *   return <div ref={row}>…</div>
 */
export function useWasSeen() {
  const [wasSeen, setWasSeen] = useState(false)
  const watch = useCallback((element: Element | null) => {
    if (!element) return undefined
    const observer = new IntersectionObserver((changes) => {
      if (!changes.some(({ isIntersecting }) => isIntersecting)) return
      setWasSeen(true)
      observer.disconnect()
    })
    observer.observe(element)
    return () => observer.disconnect()
  }, [])
  return [watch, wasSeen] as const
}

import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'

/** Who has scrolled up further than this reads there. */
const AT_END_PX = 50

interface FollowedEnd {
  /** Whatever else this becomes leads to the end again. */
  anew?: unknown
  /** The last element will come whole. When it is longer than the scroller, it is shown from its beginning. */
  isAwaited?: boolean | undefined
  isStill?: boolean
}

/** Keeps the end in sight while the content grows, unless the member has gone back. */
export function useFollowedEnd<Content extends Element>({
  anew,
  isAwaited = false,
  isStill = false,
}: FollowedEnd) {
  const scroller = useRef<HTMLDivElement>(null)
  const content = useRef<Content>(null)
  const isAway = useRef(false)
  const wasAwaited = useRef(false)

  useLayoutEffect(() => {
    if (anew) isAway.current = false
  }, [anew])
  useLayoutEffect(() => {
    const hasCome = wasAwaited.current && !isAwaited
    wasAwaited.current = isAwaited
    const place = scroller.current!
    const newest = content.current?.lastElementChild
    if (!hasCome || !newest || newest.clientHeight <= place.clientHeight) return
    isAway.current = true
    place.scrollTop += newest.getBoundingClientRect().top - place.getBoundingClientRect().top
  }, [isAwaited])
  const canFollow = useEffectEvent(() => !isStill && !isAway.current)

  useEffect(() => {
    const place = scroller.current!
    const end = new AbortController()
    const listening = { passive: true, signal: end.signal }
    const restPx = () => place.scrollHeight - place.clientHeight - place.scrollTop
    let topPx = place.scrollTop

    function follow(): void {
      // Only members go up. Their first steps must not be taken back before they have led away.
      if (place.scrollTop < topPx) isAway.current = restPx() > 1
      else comeBack()
      topPx = place.scrollTop
    }
    function comeBack(): void {
      if (restPx() < AT_END_PX) isAway.current = false
    }
    place.addEventListener('scroll', follow, listening)
    place.addEventListener('scrollend', comeBack, listening)
    // Told after the layout, and before anything of it is seen.
    const observer = new ResizeObserver(() => {
      if (!canFollow()) return
      place.scrollTop = place.scrollHeight
      topPx = place.scrollTop
    })
    observer.observe(place)
    observer.observe(content.current!)
    return () => {
      end.abort()
      observer.disconnect()
    }
  }, [])
  return { scroller, content }
}

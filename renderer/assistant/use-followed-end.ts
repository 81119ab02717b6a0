import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react'

/** A member who has scrolled up further than this is reading there. */
const AT_END_PX = 50

interface FollowedEnd {
  /** Scrolls to the end again when this changes to another truthy value. */
  anew?: unknown
  /** The next element will arrive all at once. If it is taller than the scroller, its beginning is shown. */
  isAwaited?: boolean | undefined
  isStill?: boolean
}

/** Keeps the scroller at the end while the content grows, unless the member has scrolled up. */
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
      // Only members scroll up. React to the first pixel, or the next piece of text would pull them back.
      if (place.scrollTop < topPx) isAway.current = restPx() > 1
      else comeBack()
      topPx = place.scrollTop
    }
    function comeBack(): void {
      if (restPx() < AT_END_PX) isAway.current = false
    }
    place.addEventListener('scroll', follow, listening)
    place.addEventListener('scrollend', comeBack, listening)
    // Runs after the layout but before the paint, so the content never jumps.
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

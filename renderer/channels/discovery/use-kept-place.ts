import { atom, useStore } from 'jotai'
import { useEffect, useLayoutEffect, useRef } from 'react'
import type { RefObject } from 'react'
import { useLocation } from 'react-router'

const placeAtom = atom({ address: '', top: 0 })

/**
 * Restores the scroll position when the member comes back from a channel. Other filters start at the top. A long list
 * loads page by page, so we scroll again whenever it grows, until the member scrolls.
 */
export function useKeptPlace(box: RefObject<HTMLElement | null>, height: number): void {
  const store = useStore()
  const { pathname, search } = useLocation()
  const address = pathname + search
  const wanted = useRef(0)

  useLayoutEffect(() => {
    const element = box.current!
    const kept = store.get(placeAtom)
    wanted.current = kept.address === address ? kept.top : 0
    // The braces matter: newer browsers return a promise here, which React would take for the clean-up function.
    element.scrollTo(0, 0)
    return () => store.set(placeAtom, { address, top: wanted.current || element.scrollTop })
  }, [address, box, store])

  useLayoutEffect(() => {
    if (wanted.current > 0) box.current!.scrollTo(0, wanted.current)
  }, [address, height, box])

  useEffect(() => {
    const element = box.current!
    const end = new AbortController()
    const stay = () => (wanted.current = 0)
    for (const event of ['wheel', 'pointerdown', 'keydown'])
      element.addEventListener(event, stay, { passive: true, signal: end.signal })
    return () => end.abort()
  }, [box])
}

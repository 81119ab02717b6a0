import { atom, useStore } from 'jotai'
import { useEffect, useLayoutEffect, useRef } from 'react'
import type { RefObject } from 'react'
import { useLocation } from 'react-router'

const placeAtom = atom({ address: '', top: 0 })

/**
 * Whoever comes back from a channel finds the list where they have left it; another question begins at the top.
 * The rows of a long list come back page by page, so it is led there at each new height, until the member scrolls.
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
    // Newer browsers answer with a promise, which React would take for the way to clean up.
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

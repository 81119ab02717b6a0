import { useEffect, useRef } from 'react'
import { parsePath, useLocation, useNavigate } from 'react-router'
import type { NavigateOptions } from 'react-router'

/** Two are normal: the hub's first page redirects to the last game, and that page to its last channel. */
const MOST_DETOURS = 5

/** Opens an address, and opens it again if the previous page redirects elsewhere in the meantime. */
export function useArrival() {
  const navigate = useNavigate()
  const place = useLocation()
  const tellPlace = useRef((_path: string) => {})
  useEffect(() => tellPlace.current(place.pathname), [place])

  return async (address: string, options?: NavigateOptions): Promise<void> => {
    for (let detours = 0; detours < MOST_DETOURS; detours++) {
      const next = new Promise<string>((resolve) => {
        tellPlace.current = resolve
      })
      await navigate(address, options)
      if ((await next) === parsePath(address).pathname) return
    }
  }
}

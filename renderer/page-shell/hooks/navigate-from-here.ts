import { use, useCallback, useLayoutEffect, useRef } from 'react'
import { UNSAFE_NavigationContext as RouterContext, useLocation, useNavigate } from 'react-router'
import type { Location, NavigateOptions, Navigator, To } from 'react-router'

/**
 * Leads on by itself, such as after an answer has come. Members who have left the screen meanwhile are not called away
 * from the next one, also while that one is still being loaded and the screen stays in sight.
 */
export function useNavigateFromHere() {
  const navigate = useNavigate()
  const { pathname } = useLocation()
  // The router knows where the member goes before React has drawn it.
  const router = use(RouterContext).navigator as Navigator & { location: Location }
  const here = useRef<string | null>(null)
  useLayoutEffect(() => {
    here.current = pathname
    return () => {
      here.current = null
    }
  }, [pathname])
  return useCallback(
    (to: To, options?: NavigateOptions): void => {
      if (here.current === router.location.pathname) void navigate(to, options)
    },
    [navigate, router],
  )
}

/**
 * The same for what lies over the pages, and closes as soon as the member turns to one of them. The page below may
 * still be on its way meanwhile.
 */
export function useNavigateWhileOpen() {
  const navigate = useNavigate()
  const isOpen = useRef(false)
  useLayoutEffect(() => {
    isOpen.current = true
    return () => {
      isOpen.current = false
    }
  }, [])
  return (to: To, options?: NavigateOptions): void => {
    if (isOpen.current) void navigate(to, options)
  }
}

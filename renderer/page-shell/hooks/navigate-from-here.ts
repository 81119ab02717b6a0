import { use, useCallback, useLayoutEffect, useRef } from 'react'
import { UNSAFE_NavigationContext as RouterContext, useLocation, useNavigate } from 'react-router'
import type { Location, NavigateOptions, Navigator, To } from 'react-router'

import { useIsOpen } from '../../foundation/hooks/hooks.ts'

/** Knows where the member goes before React has drawn it. */
const useRouter = () => use(RouterContext).navigator as Navigator & { location: Location }

/**
 * Leads on by itself, such as after an answer has come. Members who have left the screen meanwhile are not called away
 * from the next one, also while that one is still being loaded and the screen stays in sight: that answers false.
 */
export function useNavigateFromHere() {
  const navigate = useNavigate()
  const { pathname } = useLocation()
  const router = useRouter()
  const here = useRef<string | null>(null)
  useLayoutEffect(() => {
    here.current = pathname
    return () => {
      here.current = null
    }
  }, [pathname])
  return useCallback(
    (to: To, options?: NavigateOptions): boolean => {
      const isHere = here.current === router.location.pathname
      if (isHere) void navigate(to, options)
      return isHere
    },
    [navigate, router],
  )
}

/** Takes a link that has been followed off the address. One that has come meanwhile stays. */
export function useDropLink() {
  const navigate = useNavigate()
  const { pathname, search } = useLocation()
  const router = useRouter()
  return useCallback((): void => {
    const { location } = router
    if (location.pathname === pathname && location.search === search)
      void navigate({ search: '' }, { replace: true })
  }, [navigate, router, pathname, search])
}

/**
 * The same for what lies over the pages, and closes as soon as the member turns to one of them. The page below may
 * still be on its way meanwhile.
 */
export function useNavigateWhileOpen() {
  const navigate = useNavigate()
  const isOpen = useIsOpen()
  return (to: To, options?: NavigateOptions): void => {
    if (isOpen.current) void navigate(to, options)
  }
}

import { use, useCallback, useLayoutEffect, useRef } from 'react'
import { UNSAFE_NavigationContext as RouterContext, useLocation, useNavigate } from 'react-router'
import type { Location, NavigateOptions, Navigator, To } from 'react-router'

import { useIsOpen } from '../../foundation/hooks/hooks.ts'

/** The router's own location is up to date even before React has rendered the new page. */
const useRouter = () => use(RouterContext).navigator as Navigator & { location: Location }

/**
 * For navigation that the member didn't ask for at this moment, such as after a reply. If they have left the screen,
 * even for one that is still loading, it does nothing and returns false.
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

/** Removes the query of a link that has been followed from the address. A newer link stays. */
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
 * The same for dialogs and panels, which close when the member opens a page. The page below may still be loading, so
 * the address isn't compared.
 */
export function useNavigateWhileOpen() {
  const navigate = useNavigate()
  const isOpen = useIsOpen()
  return (to: To, options?: NavigateOptions): void => {
    if (isOpen.current) void navigate(to, options)
  }
}

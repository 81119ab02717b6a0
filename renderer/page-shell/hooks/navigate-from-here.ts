import { useCallback, useLayoutEffect, useRef } from 'react'
import { useNavigate } from 'react-router'
import type { NavigateOptions, To } from 'react-router'

/** Leads on after an answer has come. Members who have left the screen meanwhile are not called away from the next one. */
export function useNavigateFromHere() {
  const navigate = useNavigate()
  const isHere = useRef(false)
  useLayoutEffect(() => {
    isHere.current = true
    return () => {
      isHere.current = false
    }
  }, [])
  return useCallback(
    (to: To, options?: NavigateOptions): void => {
      if (isHere.current) void navigate(to, options)
    },
    [navigate],
  )
}

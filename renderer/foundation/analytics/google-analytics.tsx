import { useEffect, useEffectEvent, useRef } from 'react'
import { useLocation } from 'react-router'

import { CLICK_DATA_ATTRIBUTE } from '../vocabulary/click-data.ts'
import { analyticEvent } from './analytic-event.ts'
import type { AnalyticUser, GoogleAnalyticsClient } from './client.ts'

const pageTitle = 'Desktop App'

interface GoogleAnalyticsProps {
  user: AnalyticUser | null
  googleAnalytic: GoogleAnalyticsClient
  namespace: string | null
}

/**
 * Sends page views, clicks on marked controls, and the events that screens emit on `analyticEvent`. Renders nothing.
 */
export function GoogleAnalyticsImpl(props: GoogleAnalyticsProps): null {
  usePageViews(props)
  usePresses(props)
  useLaunches(props)
  useSignIns(props)
  useMemberEvents(props)
  return null
}

const sendClick = (clickData: string, { googleAnalytic, user, namespace }: GoogleAnalyticsProps) =>
  googleAnalytic.event({
    evCategory: 'click',
    evAction: 'kelvo.click',
    evLabel: 'Hub Click Event',
    click_data: clickData,
    user,
    namespace,
    pageTitle,
  })

function usePageViews({ googleAnalytic, user, namespace }: GoogleAnalyticsProps): void {
  const { pathname } = useLocation()
  // An effect event, so that only a page change sends a view: a member who becomes known later is counted from the
  // next page on.
  const sendPageView = useEffectEvent((pagePath: string) => {
    if (user && namespace) googleAnalytic.pageview({ user, namespace, pagePath, pageTitle })
  })
  useEffect(() => sendPageView(pathname), [pathname])
}

/** The click-data id of the innermost marked control around the clicked element. Null without one. */
function findClickData(pressed: EventTarget | null): string | null {
  if (!(pressed instanceof Element)) return null
  const marked = pressed.closest(`[${CLICK_DATA_ATTRIBUTE}]:not([${CLICK_DATA_ATTRIBUTE}=""])`)
  return marked?.getAttribute(CLICK_DATA_ATTRIBUTE) ?? null
}

function usePresses(props: GoogleAnalyticsProps): void {
  const reportPress = useEffectEvent(({ target }: MouseEvent) => {
    const clickData = findClickData(target)
    if (clickData) sendClick(clickData, props)
  })
  useEffect(() => {
    const onPress = (event: MouseEvent) => reportPress(event)
    // In the capture phase, because some controls stop the event from bubbling.
    document.addEventListener('mousedown', onPress, { capture: true })
    return () => document.removeEventListener('mousedown', onPress, { capture: true })
  }, [])
}

function useLaunches({ googleAnalytic }: GoogleAnalyticsProps): void {
  useEffect(
    () =>
      analyticEvent.subscribe('sendLaunchEventAnalytic', ({ isFirstLaunch }) =>
        googleAnalytic.event({
          evCategory: 'launch',
          evAction: isFirstLaunch ? 'first_launch' : 'launch',
          evLabel: 'Hub Launch Event',
          pageTitle,
        }),
      ),
    [googleAnalytic],
  )
}

/** The member's record arrives shortly after the sign-in, so the event waits for it. */
function useSignIns({ googleAnalytic, user, namespace }: GoogleAnalyticsProps): void {
  const isDue = useRef(false)
  const sendWhenKnown = useEffectEvent(() => {
    if (!isDue.current || !user || !namespace) return
    isDue.current = false
    googleAnalytic.userLoggedIn({ user, namespace, pageTitle })
  })
  useEffect(
    () =>
      analyticEvent.subscribe('sendLoggedInEventAnalytic', () => {
        isDue.current = true
        sendWhenKnown()
      }),
    [],
  )
  useEffect(() => sendWhenKnown(), [user, namespace])
}

/** Events that are sent only for a known, signed-in member. */
function useMemberEvents({ googleAnalytic, user, namespace }: GoogleAnalyticsProps): void {
  useEffect(() => {
    if (!user || !namespace) return
    const member = { user, namespace, pageTitle }
    const subscriptions = [
      analyticEvent.subscribe('sendGlobalClickEventAnalytic', ({ clickData }) =>
        sendClick(clickData, { googleAnalytic, user, namespace }),
      ),
      analyticEvent.subscribe('sendButtonClickEventAnalytic', ({ buttonEventName, buttonName }) =>
        googleAnalytic.event({
          ...member,
          evCategory: 'button',
          evAction: buttonEventName,
          evLabel: buttonName,
        }),
      ),
      analyticEvent.subscribe('sendCustomerSatisfactionClickEventAnalytic', (event) =>
        googleAnalytic.customerSatisfactionEvent({
          ...member,
          evAction: event.buttonEventName,
          evLabel: event.buttonName,
        }),
      ),
      analyticEvent.subscribe('sendLoggedOutEventAnalytic', () => googleAnalytic.userLoggedOut(member)),
    ]
    return () => {
      for (const unsubscribe of subscriptions) unsubscribe()
    }
  }, [googleAnalytic, user, namespace])
}

import { buildSettings } from '../../../shared/build-settings.ts'
import { is2xx } from '../../../shared/request/status-codes.ts'
import { reportTo } from '../logging/page-logger.ts'

export interface AnalyticUser {
  userId: string
  displayName: string
}

interface Sender {
  user?: AnalyticUser | null
  namespace?: string | null
  pageTitle: string
}

interface PageView extends Sender {
  pagePath: string
}

interface AnalyticsEvent extends Sender {
  evCategory: string
  evAction: string
  evLabel: string
  click_data?: string
}

type CustomerSatisfaction = Sender & Pick<AnalyticsEvent, 'evAction' | 'evLabel'>

/** Sent in the order in which they are written here. A parameter without a value is sent as an empty text. */
type Parameters = Record<string, string | number | boolean | null | undefined>

const toForm = (parameters: Parameters) =>
  new URLSearchParams(Object.entries(parameters).map(([name, value]) => [name, String(value ?? '')]))

export interface AnalyticsConfiguration {
  /** The build's measurement id. Empty turns analytics off. */
  trackingID: string
  /** Product and version, as one label. */
  appVersion: string
  debugMode: boolean
  computerName: string
}

export type GoogleAnalyticsClient = ReturnType<typeof makeGoogleAnalyticsClient>

const globalCollectURL = '/g/collect'

/** Sends usage events. Failures are only logged: the event is lost, and callers get no error. */
export function makeGoogleAnalyticsClient(configuration: AnalyticsConfiguration, version = 2) {
  const { trackingID, appVersion, debugMode, computerName } = configuration
  const googleAnalyticBaseUrl = buildSettings.analytics.origin

  const baseQueryParams = (user?: AnalyticUser | null): Parameters => ({
    v: version,
    tid: trackingID,
    cid: user?.userId,
    sid: Date.now(),
    _s: 1,
    ...(debugMode && { debug_mode: true }),
  })

  async function post(query: Parameters, body: Parameters): Promise<void> {
    const url = `${googleAnalyticBaseUrl}${globalCollectURL}?${toForm(query)}`
    try {
      const { status } = await fetch(url, { method: 'POST', body: toForm(body) })
      if (!is2xx(status)) reportTo('[analytics] / send')('Send analytic failed')
    } catch (error) {
      reportTo('[analytics] / send')(error)
    }
  }

  function send(query: Parameters, body: Parameters): void {
    if (trackingID !== '') void post(query, body)
  }

  const titledQuery = ({ user, pageTitle }: Sender): Parameters => ({
    ...baseQueryParams(user),
    dt: pageTitle,
  })

  const memberParams = ({ user }: Sender): Parameters => ({
    'up.computer_name': computerName,
    'up.user_name': user?.displayName,
  })

  function sendAuthentication(name: string, label: string, sender: Sender): void {
    send(titledQuery(sender), {
      en: name,
      'ep.namespace': sender.namespace,
      'ep.event_category': 'authentication',
      'ep.event_label': label,
      'ep.user_name': sender.user?.displayName,
      'ep.app_version': appVersion,
      _et: Date.now(),
      ...memberParams(sender),
    })
  }

  return {
    baseQueryParams,
    send,

    pageview(view: PageView): void {
      const { user, namespace, pagePath, pageTitle } = view
      send(
        { ...baseQueryParams(user), dl: pagePath, dt: pageTitle },
        {
          en: 'page_view',
          uid: user?.userId,
          'ep.namespace': namespace,
          'ep.page_location': pagePath,
          'ep.uid': user?.userId,
          ...memberParams(view),
          'up.namespace': namespace,
        },
      )
    },

    event(event: AnalyticsEvent): void {
      const { user, namespace, evCategory, evAction, evLabel, click_data: clickData } = event
      send(titledQuery(event), {
        en: evAction,
        'ep.namespace': namespace,
        'ep.event_category': evCategory,
        'ep.event_label': evLabel,
        'ep.uid': user?.userId,
        'ep.app_version': appVersion,
        'ep.click_data': clickData,
        _et: Date.now(),
        ...memberParams(event),
        'up.namespace': namespace,
      })
    },

    customerSatisfactionEvent(event: CustomerSatisfaction): void {
      const { user, namespace, evAction, evLabel } = event
      send(titledQuery(event), {
        en: evAction,
        'ep.namespace': namespace,
        'ep.event_category': 'customer_satisfaction',
        'ep.event_label': evLabel,
        'ep.user_name': user?.displayName,
        'ep.app_version': appVersion,
        _et: Date.now(),
        ...memberParams(event),
        'up.namespace': namespace,
      })
    },

    userLoggedIn: (sender: Sender) => sendAuthentication('Login', 'logged_in', sender),
    userLoggedOut: (sender: Sender) => sendAuthentication('Logout', 'logged_out', sender),
  }
}

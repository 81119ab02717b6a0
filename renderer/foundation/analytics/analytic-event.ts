import { Enum } from '../../../shared/core/enum.ts'
import { BaseAppEvent } from '../../../shared/core/events.ts'

export interface ButtonEvent {
  buttonEventName: string
  buttonName: string
}

interface AnalyticEvents {
  sendGlobalClickEventAnalytic: { clickData: string }
  sendButtonClickEventAnalytic: ButtonEvent
  sendCustomerSatisfactionClickEventAnalytic: ButtonEvent
  sendLaunchEventAnalytic: { isFirstLaunch: boolean }
  sendLoggedInEventAnalytic: null
  sendLoggedOutEventAnalytic: null
}

export const CustomerSatisfactionValue = Enum('customer_satisfaction_happy', 'customer_satisfaction_sad')

const events = new BaseAppEvent<AnalyticEvents>()

const nameButton = (buttonName: string): ButtonEvent => ({
  buttonEventName: buttonName.replaceAll(' ', '_'),
  buttonName,
})

/** Screens report usage through these functions. Before sign-in, only launches and the sign-in itself are sent. */
export const analyticEvent = Object.assign(events, {
  /** For controls that report a click-data id without being clicked. */
  onGlobalClickButton: (clickData: string) => events.emit('sendGlobalClickEventAnalytic', { clickData }),
  onClickButton: (buttonName: string) => events.emit('sendButtonClickEventAnalytic', nameButton(buttonName)),
  onCustomerSatisfactionClick: (buttonName: string) =>
    events.emit('sendCustomerSatisfactionClickEventAnalytic', nameButton(buttonName)),
  onLaunch: (launch: { isFirstLaunch: boolean }) => events.emit('sendLaunchEventAnalytic', launch),
  onUserLoggedIn: () => events.emit('sendLoggedInEventAnalytic', null),
  /** Call it before the session is cleared, because the event needs the member who signs out. */
  onUserLoggedOut: () => events.emit('sendLoggedOutEventAnalytic', null),
})

/** The services of the hub's frame: window, links, notifications, updates, session, small stored texts. */
import { AppActionsChannels } from '../../../shared/frame/app-actions.ts'
import { AutostartManagerChannels } from '../../../shared/frame/autostart.ts'
import { DesktopNotificationChannels } from '../../../shared/frame/desktop-notifications.ts'
import { DiagnosticLogChannels } from '../../../shared/frame/diagnostic-log.ts'
import {
  CommandQueueMapChannels,
  DeeplinkManagerChannels,
  NimbrelProtocolChannels,
} from '../../../shared/frame/links.ts'
import { StateManagerChannels } from '../../../shared/frame/named-states.ts'
import { ShellDialogBridgeChannels } from '../../../shared/frame/shell-dialogs.ts'
import { SpeedTestChannels } from '../../../shared/frame/speed-test.ts'
import { SelfUpdaterChannels } from '../../../shared/frame/updater/channels.ts'
import { SessionManagerChannels } from '../../../shared/session/channels.ts'
import { makeBridgeOperations, makeBridgeSubscribers } from '../bridge/operations.ts'

export type { UpdateState } from '../../../shared/frame/updater/channels.ts'

export const ActionAppProxy = {
  bridge: makeBridgeOperations(AppActionsChannels),
  pubsub: makeBridgeSubscribers({ onLaunch: AppActionsChannels.onLaunch }),
}

export const autostartManagerRendererProxy = makeBridgeOperations(AutostartManagerChannels)

export const nimbrelProtocolModuleProxy = {
  bridge: makeBridgeOperations(NimbrelProtocolChannels),
  pubsub: makeBridgeSubscribers({ onCall: NimbrelProtocolChannels.onCall }),
}

export const commandQueueMapProxy = {
  redirectPage: {
    bridge: makeBridgeOperations(CommandQueueMapChannels),
    pubsub: makeBridgeSubscribers({ onCall: CommandQueueMapChannels.onCall }),
  },
}

export const deeplinkProxy = { bridge: makeBridgeOperations(DeeplinkManagerChannels) }

export const desktopNotificationProxy = { bridge: makeBridgeOperations(DesktopNotificationChannels) }

export const diagnosticLogProxy = { bridge: makeBridgeOperations(DiagnosticLogChannels) }

export const electronDialogBridgeProxy = { bridge: makeBridgeOperations(ShellDialogBridgeChannels) }

export const selfUpdaterProxy = Object.assign(
  makeBridgeSubscribers({
    stateChangeSubscriber: SelfUpdaterChannels.onStateChange,
    downloadProgressSubscriber: SelfUpdaterChannels.onDownloadProgress,
    errorSubscriber: SelfUpdaterChannels.onError,
  }),
  { bridge: makeBridgeOperations(SelfUpdaterChannels) },
)

export const sessionManagerProxy = Object.assign(
  makeBridgeSubscribers({
    sessionChangeSubcriber: SessionManagerChannels.onSessionChange,
    forcedLogoutSubcriber: SessionManagerChannels.onForcedLogout,
  }),
  { bridge: makeBridgeOperations(SessionManagerChannels) },
)

const { speedtestChannel: getSpeedData } = makeBridgeOperations(SpeedTestChannels)
export const SpeedTestRendererProxy = { bridge: { getSpeedData } }

export const stateManagerRendererProxy = { bridge: makeBridgeOperations(StateManagerChannels) }

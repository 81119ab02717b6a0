/** What screens far apart in the page share: the member, the window, the settings and small pieces of state. */
export { AppStateContainer, UIStateHelper } from './app-state.ts'
export type { AppState, ClientCredentials, FrameState } from './app-state.ts'
export { AppStateContext, useAppState, useAppStateContainer } from './app-state-context.ts'
export {
  useConsoleState,
  useDevkitInterval,
  useInsufficientStorageTrack,
  useSmartBuildSavedState,
  useTrackAutoUpdateState,
} from './atoms/build-atoms.ts'
export type { SmartBuildSavedState } from './atoms/build-atoms.ts'
export { useLinkedAccountResources } from './atoms/linked-account.ts'
export {
  useAIAssistantContext,
  useFilterTourStep,
  useGameConfigState,
  useInstallationPersist,
  useLatestSelectedChannel,
  useReleaseBannerState,
} from './atoms/member-atoms.ts'
export type { AIAssistantContext } from './atoms/member-atoms.ts'
export { ParentMenuKeys, useBuildTagCollapse, useMenuState } from './atoms/page-atoms.ts'
export { useSpeedTest, useSpeedTestInit } from './atoms/speed-test.ts'
export { CurrentNamespace, CurrentUser, CurrentUserNamespaceProvider } from './current-user.tsx'
export { ownWindow } from './own-window.ts'
export type { OwnWindow } from './own-window.ts'
export { AppStateSessionHelper } from './session.ts'
export { changeAppSetting, getAppSetting, updateAppSetting, updateCardSize } from './settings/app-setting.ts'
export {
  loadPersistentsSubscribedChannelTrackAutoUpdate,
  removeSubscribedChannel,
  useSubscribedChannelState,
} from './settings/subscribed-channels.ts'
export { useAppSettingsState } from './settings/use-app-settings.ts'
export { WHATS_NEW_REMOVED_LOCAL_STORAGE_KEY, whatsNewHelper } from './settings/whats-new.ts'
export { AppStateUserHelper } from './user.ts'
export { WindowModeContext, WindowModeShell, WindowModeStack } from './window-modes.tsx'
export type { WindowMode } from './window-modes.tsx'
export { useWindowState, WindowStateProvider } from './window-state.tsx'

/** What is drawn over the page: the containers under the body, toasts, tooltips and how they come and go. */
export { DialogFrame, useDialogTitleId } from './dialogs/dialog-frame.tsx'
export { keepTabInside, useFocusInside, useFocusReturn } from './dialogs/focus.ts'
export { generateRootLevelContainer } from './root-level-container.tsx'
export { ToastNotificationEvents, ToastNotificationType } from './toasts/toast-manager.ts'
export type { ToastDetails, ToastManager, ToastRecord, ToastRequest } from './toasts/toast-manager.ts'
export { ToastNotificationRootElement, ToastNotificationStyles } from './toasts/toast-renderer.tsx'
export {
  ToastNotificationManager,
  ToastNotificationRenderer,
  ToastNotificationSuite,
} from './toasts/toast-suite.tsx'
export {
  ToastNotification,
  ToastNotificationIcon,
  ToastNotificationShell,
  ToastNotificationStyleFromType,
} from './toasts/toast.tsx'
export * from './tooltips/tooltips.ts'
export { runTransition, useAppearTransition } from './transition.ts'
export type { TransitionClasses } from './transition.ts'
export { isClickInside, useWindowClick } from './window-clicks.ts'
export { subscribeToResize } from './window-resizes.ts'

/*
 * Shows banners, alerts, toasts and confirmation dialogs all at once, with handlers that do
 * nothing, so no example can be dismissed through them. Toast samples and banners come from other
 * gallery pages. Each dialog is drawn inside a stage of its own, which is handed to it as the
 * dialog root.
 */
import { toasts } from '../../foundation/overlay/toasts/toast.gallery.tsx'
import { ToastNotification } from '../../foundation/overlay/overlay.ts'
import { AlertV2 } from '../../widgets/app/messages/alert.tsx'
import { ConfirmationChangeDialog } from '../../widgets/app/dialogs/confirmation-change-dialog.tsx'
import { ConfirmationDeleteDialog } from '../../widgets/app/dialogs/confirmation-delete-dialog.tsx'
import { ConfirmationDialog } from '../../widgets/app/dialogs/confirmation-dialog.tsx'
import { DialogRootElement } from '../../widgets/app/dialogs/dialog.tsx'
import { Banners, Bars } from '../../widgets/app/messages/messages.gallery.tsx'
import { Stage } from '../../widgets/stage.tsx'
import { Section } from '../sheet.tsx'

const nothing = () => {}

/**
 * The type of a toast doubles as its key and its `id`, so the sample list may hold one toast of
 * each type.
 */
export const Messages = () => (
  <Section title="Messages" note="Banners span the frame; alerts stand in the page; toasts float and leave.">
    <div className="kitBanners">
      <Banners />
    </div>
    <div className="kitThirds">
      <AlertV2 message="You are currently not subscribed to this channel." />
      <AlertV2 type="warning" message="Insufficient disk space. Free up space or change the location." />
      <AlertV2 type="error" message="No devkit console available." />
      <Bars />
      {toasts.map((toast) => (
        <ToastNotification
          key={toast.type}
          dataToastNotification={{ id: toast.type, ...toast }}
          onRemoveNotification={nothing}
        />
      ))}
    </div>
  </Section>
)

/**
 * Shared by the two dialogs that accept; the delete dialog takes `onDelete` instead.
 */
const actions = { onAccept: nothing, onClose: nothing }

/**
 * The dialogs are elements in an array so that one `map` can wrap them all. A component cannot
 * read its `key` as a prop, but it is readable on the element, and here it is passed on to the
 * `Stage`. The stage calls its child function with an element, and the provider gives that element
 * to the one dialog below it, so the three do not share a root.
 */
export const Dialogs = () => (
  <Section title="Dialogs" note="Buttons start at the left; the one that acts comes first.">
    <div className="kitThirds kitDialogs">
      {[
        <ConfirmationDeleteDialog
          key="delete"
          titleDialog="Delete track"
          bodyDialog="You are about to delete “Photo mode”."
          onDelete={nothing}
          onClose={nothing}
        />,
        <ConfirmationDialog
          key="connect"
          titleDialog="Connect to a devkit in use"
          bodyDialog="Pell Harrowgate is connected to 10.0.4.21."
          confirmButtonText="Connect"
          {...actions}
        />,
        <ConfirmationChangeDialog
          key="change"
          titleDialog="Change head build"
          bodyDialog="The track will point to harbour-4836."
          {...actions}
        />,
      ].map((dialog) => (
        <Stage key={dialog.key} height={230}>
          {(element) => <DialogRootElement.Provide value={element}>{dialog}</DialogRootElement.Provide>}
        </Stage>
      ))}
    </div>
  </Section>
)

import { t } from '../../texts/texts.ts'
import {
  Button,
  ButtonVariant,
  Dialog,
  DialogBody,
  DialogFooter,
  DialogHeader,
  FormDialog,
} from '../../widgets/screen/screen.ts'
import type { CardQuestion } from '../jobs/card-jobs.ts'

export const DeleteBuildDialog = ({ answer, close, isBusy }: CardQuestion<true>) => (
  <FormDialog
    isQuestion
    isDestructive
    tint="warning"
    title="Delete Confirmation"
    action={t('InstallationView.delete')}
    onAction={() => void answer(true)}
    isBusy={isBusy}
    onClose={close}
  >
    <p>
      Deletion of this build will result in the permanent loss of all associated data such as metadata,
      sessions, and crash events. This action cannot be undone.
    </p>
    <p>Are you sure you want to proceed?</p>
  </FormDialog>
)

/** The backend's error codes for a build that cannot be deleted. */
const reasons: { [code: number]: string | undefined } = {
  1000105512:
    'The selected build is currently being used as the head of a build channel. Please set a different head and try again.',
  1000105416:
    "The delete action can't be completed. This build is currently used as a track head. Please detach from the current track to proceed.",
  1000105513:
    'The selected build is currently in use for In-Progress Playtesting. Please wait for the progress to complete and try again.',
  1000105511:
    "The delete action can't be completed because the selected build is being use as the head of a build channel and on In-Progress Playtesting.",
  1000105406:
    "The selected build can't be deleted because it has either been deleted already or does not exist.",
  20013: "The selected build can't be deleted because this user has insufficient permissions.",
}

export const DeleteBuildErrorDialog = ({ code, onClose }: { code: number | null; onClose(): void }) => (
  <Dialog
    dialogHeader={<DialogHeader title="Unable to delete" onClose={onClose} />}
    dialogBody={
      <DialogBody>{(code !== null && reasons[code]) || "The delete action can't be completed."}</DialogBody>
    }
    dialogFooter={
      <DialogFooter>
        <Button fixed buttonVariant={ButtonVariant.secondary} onClick={onClose}>
          {t('common.cancel')}
        </Button>
      </DialogFooter>
    }
  />
)

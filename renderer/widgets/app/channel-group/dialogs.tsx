import type { ReactNode } from 'react'

import { RichText, t } from '../../../texts/texts.ts'
import { ConfirmationDeleteDialog } from '../dialogs/confirmation-delete-dialog.tsx'
import { Dialog, DialogBody, DialogFooter, DialogHeader } from '../dialogs/dialog.tsx'
import styles from './channel-group.module.css'

interface AddEditModalProps {
  title: ReactNode
  onClose(): void
  middleContent?: ReactNode
  bottomContent?: ReactNode
}

export const ChannelGroupAddEditModal = (props: AddEditModalProps) => (
  <Dialog
    dialogHeader={<DialogHeader title={props.title} onClose={props.onClose} />}
    dialogBody={<DialogBody className={styles.stackedBody}>{props.middleContent}</DialogBody>}
    dialogFooter={<DialogFooter>{props.bottomContent}</DialogFooter>}
  />
)

interface StackedContents {
  topContent?: ReactNode
  middleContent?: ReactNode
  bottomContent?: ReactNode
}

const StackedBody = ({ topContent, middleContent, bottomContent }: StackedContents) => (
  <DialogBody className={styles.stackedBody}>
    {topContent}
    {middleContent}
    {bottomContent}
  </DialogBody>
)

export const ChannelGroupMemberModal = (props: StackedContents & { title: ReactNode; onClose(): void }) => (
  <Dialog
    dialogHeader={<DialogHeader title={props.title} onClose={props.onClose} />}
    dialogBody={<StackedBody {...props} />}
  />
)

export const BuildChannelSelectionModal = (props: StackedContents & { title: ReactNode }) => (
  <Dialog dialogHeader={<DialogHeader title={props.title} />} dialogBody={<StackedBody {...props} />} />
)

interface DeleteConfirmationProps {
  channelGroupName: string
  onClose(): void
  onDelete(): void
}

export const ChannelGroupDeleteConfirmation = (props: DeleteConfirmationProps) => (
  <ConfirmationDeleteDialog
    titleDialog={t('ChannelGroup.Confirmation.delete.title')}
    bodyDialog={
      <RichText
        i18nKey="ChannelGroup.Confirmation.description"
        components={{ 1: <b>{props.channelGroupName}</b>, 3: <br />, 5: <br /> }}
      />
    }
    onClose={props.onClose}
    onDelete={props.onDelete}
  />
)

/** Dialogs about subscribing to a channel and leaving it. They only ask; the page that shows one does the work. */
import { RichText, t } from '../../texts/texts.ts'
import {
  Button,
  Dialog,
  DialogBody,
  DialogFooter,
  DialogHeader,
  FormDialog,
  InformationDialog,
} from '../../widgets/screen/screen.ts'

interface Closable {
  onClose(): void
}

interface Question extends Closable {
  channelName: string
  isBusy?: boolean
  onSubmit(): void
}

/** Shown after a link with which somebody has shared the channel. */
export const ChannelInvitationDialog = ({ channelName, onSubmit, ...rest }: Question) => (
  <FormDialog
    {...rest}
    isQuestion
    title={t('AppComponent.channelInvitation.channelInvitationForEveryone')}
    action={t('common.subscribe')}
    onAction={onSubmit}
  >
    {t('AppComponent.channelInvitation.channelInvitationForEveryoneDescription', { channelName })}
  </FormDialog>
)

/** Shown after a link that asks to play a build of the channel. */
export const SubscribeChannelDialog = ({ channelName, onSubmit, ...rest }: Question) => (
  <FormDialog
    {...rest}
    isQuestion
    title={t('AppComponent.subscribeChannel.header')}
    action={t('common.subscribe')}
    onAction={onSubmit}
    dismissal={t('common.decline')}
  >
    {t('AppComponent.subscribeChannel.body', { channelName })}
  </FormDialog>
)

export const ChannelUnsubscribeDialog = ({ channelName, onSubmit, ...rest }: Question) => (
  <FormDialog
    {...rest}
    isQuestion
    title={t('AppComponent.channelUnsubscribe.header')}
    action={t('common.leave')}
    onAction={onSubmit}
  >
    <p>
      <RichText i18nKey="AppComponent.channelUnsubscribe.confirmation" values={{ channelName }} />
    </p>
  </FormDialog>
)

/** An archived channel cannot be changed until it is unarchived. */
export const ArchiveChannelDialog = ({ channelName, onSubmit, ...rest }: Question) => (
  <FormDialog
    {...rest}
    isQuestion
    title={t('AppComponent.channelSettings.archiveChannelForEveryone')}
    action={t('common.yes')}
    onAction={onSubmit}
    dismissal={t('common.no')}
  >
    <p>
      <RichText
        i18nKey="AppComponent.channelSettings.archiveChannelForEveryoneDescription"
        values={{ channelName }}
      />
    </p>
  </FormDialog>
)

/** Shown after a link to a channel that the member may not see. */
export const ChannelInvitationNotGrantedAccessDialog = ({ onClose }: Closable) => (
  <InformationDialog
    titleDialog={t('AppComponent.channelInvitation.channelInvitationForEveryone.accessRestricted')}
    bodyDialog={t(
      'AppComponent.channelInvitation.channelInvitationForEveryoneDescriptionNoAccess.restricted',
    )}
    onClose={onClose}
  />
)

export const ChannelRevokedAccessDialog = ({ onClose }: Closable) => (
  <Dialog
    dialogHeader={<DialogHeader title={t('AppComponent.channelRevokedAccess.header')} onClose={onClose} />}
    dialogBody={
      <DialogBody>
        <p>
          <RichText
            i18nKey="AppComponent.channelRevokedAccess.confirmation"
            components={{ 1: <br />, 2: <br /> }}
          />
        </p>
      </DialogBody>
    }
    dialogFooter={
      <DialogFooter>
        <Button onClick={onClose}>{t('AppComponent.channelRevokedAccess.continue')}</Button>
      </DialogFooter>
    }
  />
)

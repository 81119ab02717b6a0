import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { t } from '../../texts/texts.ts'
import {
  CopyLinkButton,
  Dialog,
  DialogBody,
  DialogFooter,
  DialogHeader,
  ReadText,
} from '../../widgets/screen/screen.ts'
import styles from './invitations.module.css'
import { useJoinLink } from './join-link.ts'

interface ShareInviteDialogProps {
  channel: ChannelDetail
  onClose(): void
}

/** Shows a link to the channel, to copy for others. */
export function ShareInviteDialog({ channel, onClose }: ShareInviteDialogProps) {
  const link = useJoinLink(channel)
  const notify = useNotify()
  return (
    <Dialog
      dialogHeader={
        <DialogHeader
          title={t('AppComponent.channel.shareInviteLink.title', { channelName: channel.name })}
          onClose={onClose}
        />
      }
      dialogBody={
        <DialogBody className={styles.stack}>
          <p>{t('AppComponent.channel.shareInviteLink.description')}</p>
          <ReadText label={t('AppComponent.channel.shareInviteLink.description')} isCode>
            {link}
          </ReadText>
        </DialogBody>
      }
      dialogFooter={
        <DialogFooter>
          <CopyLinkButton
            link={link}
            label={t('AppComponent.channel.shareInviteLink.copyLink')}
            copiedLabel={t('AppComponent.channel.shareInviteLink.linkCopied')}
            onCopied={() => notify.success(t('AppComponent.channel.shareInviteLink.copied'))}
          />
        </DialogFooter>
      }
    />
  )
}

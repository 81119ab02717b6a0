import { useEffect, useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { CheckIcon } from '../../icons/app/app-icons.ts'
import { LinkVariantIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { Dialog, DialogBody, DialogFooter, DialogHeader } from '../../widgets/app/dialog.tsx'
import { Button } from '../../widgets/corelib/button.tsx'
import { ReadText } from '../../widgets/screen/screen.ts'
import styles from './invitations.module.css'
import { useJoinLink } from './join-link.ts'

const COPIED_MS = 1000

interface ShareInviteDialogProps {
  channel: ChannelDetail
  onClose(): void
}

/** A link with which others find the channel. */
export function ShareInviteDialog({ channel, onClose }: ShareInviteDialogProps) {
  const link = useJoinLink(channel)
  const [isCopied, setIsCopied] = useState(false)
  const notify = useNotify()
  useEffect(() => {
    if (!isCopied) return
    const timer = setTimeout(() => setIsCopied(false), COPIED_MS)
    return () => clearTimeout(timer)
  }, [isCopied])

  async function copy() {
    try {
      await navigator.clipboard.writeText(link)
    } catch {
      return
    }
    setIsCopied(true)
    notify.success(t('AppComponent.channel.shareInviteLink.copied'))
  }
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
          <ReadText isCode>{link}</ReadText>
        </DialogBody>
      }
      dialogFooter={
        <DialogFooter>
          <Button
            icon={isCopied ? <CheckIcon size={16} /> : <LinkVariantIcon size={16} />}
            onClick={() => void copy()}
          >
            {isCopied
              ? t('AppComponent.channel.shareInviteLink.linkCopied')
              : t('AppComponent.channel.shareInviteLink.copyLink')}
          </Button>
        </DialogFooter>
      }
    />
  )
}

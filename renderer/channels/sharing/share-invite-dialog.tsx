import { useEffect, useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { getDynamicBaseUrl } from '../../foundation/helpers/helpers.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { CheckIcon } from '../../icons/app/app-icons.ts'
import { LinkVariantIcon } from '../../icons/core/core-icons.ts'
import { t } from '../../texts/texts.ts'
import { Dialog, DialogBody, DialogFooter, DialogHeader } from '../../widgets/app/dialog.tsx'
import { Button } from '../../widgets/corelib/button.tsx'
import { ReadText } from '../../widgets/screen/screen.ts'
import styles from './sharing.module.css'

const COPIED_MS = 1000

/** The web console reads the hub's link as it stands, so it is not encoded. */
function useJoinLink({ game_id, id }: ChannelDetail, namespace: string): string {
  const { NIMBREL_BASE_URL, REDIRECT_URI } = useAppVars().vars
  const hubLink = `${REDIRECT_URI}redirect-page/games/${game_id}/channels/${id}?share=true&namespace=${namespace}`
  return `${getDynamicBaseUrl(NIMBREL_BASE_URL)}?url=${hubLink}`
}

interface ShareInviteDialogProps {
  channel: ChannelDetail
  namespace: string
  onClose(): void
}

/** A link with which others find the channel. */
export function ShareInviteDialog({ channel, namespace, onClose }: ShareInviteDialogProps) {
  const link = useJoinLink(channel, namespace)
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

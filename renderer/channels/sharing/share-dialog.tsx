import { useState } from 'react'

import type { ChannelDetail } from '../../../shared/api/channels/records.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { IllustrationSuccessIcon } from '../../icons/app/app-icons.ts'
import { t } from '../../texts/texts.ts'
import {
  Button,
  Dialog,
  DialogBody,
  DialogText,
  FormDialog,
  WaitingDialog,
} from '../../widgets/screen/screen.ts'
import type { ShareEntry } from './share-entries.ts'
import { ChannelShareInput } from './share-input.tsx'
import styles from './sharing.module.css'
import { useShareChannelMultiple } from './use-share-channel.ts'

interface ChannelShareDialogProps {
  channel: ChannelDetail
  namespace: string
  onClose(): void
}

/** Shares a channel by e-mail address, also with people outside the studio. */
export function ChannelShareDialog({ channel, namespace, onClose }: ChannelShareDialogProps) {
  const [entries, setEntries] = useState<readonly ShareEntry[]>([])
  const { mutate, isLoading, data: isDone } = useShareChannelMultiple()
  const [invited] = useState(() => new Set<string>())
  const notify = useNotify()
  const emailCount = entries.length

  function share() {
    const bodyParams = { emails: entries.map(({ address }) => address) }
    void mutate(
      { namespace, gameId: channel.game_id, channelId: channel.id, bodyParams, invited },
      { onError: ({ message }) => message && notify.warn(message) },
    )
  }

  if (isDone) return <EverybodyAdded onClose={onClose} />
  if (isLoading) {
    return (
      <WaitingDialog
        title={t('AppComponent.channel.shareChannel.addingUserToChannel', { emailCount, count: emailCount })}
      />
    )
  }
  const isReady = emailCount > 0 && entries.every(({ error }) => !error)
  return (
    <FormDialog
      title={t('AppComponent.channel.shareChannel.title', { channel: channel.name })}
      action={t('common.add')}
      onAction={isReady ? share : undefined}
      onClose={onClose}
    >
      <ChannelShareInput namespace={namespace} entries={entries} onChange={setEntries} />
    </FormDialog>
  )
}

const EverybodyAdded = ({ onClose }: { onClose(): void }) => (
  <Dialog
    onSubmit={onClose}
    dialogBody={
      <DialogBody className={styles.done}>
        <IllustrationSuccessIcon />
        <b>
          <DialogText>
            {t('AppComponent.channel.shareChannel.addingUserToChannel.allUsersAreAdded')}
          </DialogText>
        </b>
        <Button fixed onClick={onClose}>
          {t('AppComponent.channel.shareChannel.addingUserToChannel.close')}
        </Button>
      </DialogBody>
    }
  />
)

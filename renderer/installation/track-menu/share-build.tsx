import { useEffect, useState } from 'react'

import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { LinkVariantIcon } from '../../icons/core/core-icons.ts'
import { CheckIcon } from '../../icons/app/app-icons.ts'
import { t } from '../../texts/texts.ts'
import { Dialog, DialogBody, DialogHeader } from '../../widgets/app/dialog.tsx'
import { FormGroup } from '../../widgets/app/form-group.tsx'
import { Button } from '../../widgets/corelib/button.tsx'
import { buildLabel } from '../face/describe-card.ts'
import type { CardDialogProps } from '../jobs/track-dialog.tsx'
import { makeShareLink } from './share-link.ts'
import type { SharedPlace } from './share-link.ts'
import styles from './track-menu.module.css'

const COPIED_MS = 1000

/** Of a track, or of the build of a card without one. */
export function ShareBuildVersionDialog({ installation, onClose }: CardDialogProps) {
  const { track, destination, target, gameInfo } = installation
  if (!destination) return null
  const { build, version } = destination
  const isConsole = !/^(windows|macos)::/.test(target ?? '')
  const of = track
    ? { channelId: track.channel_id, trackId: track.id }
    : { versionId: version.id, buildId: build.id }
  return (
    <Dialog
      dialogHeader={
        <DialogHeader
          title={
            track
              ? t('shareTrackLinkDialog.title', { trackName: track.name })
              : t('shareBuildLinkDialog.title', { buildName: buildLabel(build) })
          }
          onClose={onClose}
        />
      }
      dialogBody={
        <DialogBody>
          <FormGroup>
            <p>{track ? describeTrack(isConsole) : describeBuild(isConsole)}</p>
            {!track && <p>{t('shareBuildVersionDialog.verionPageDescription')}</p>}
            <Link place={{ namespace: gameInfo.namespace, gameId: gameInfo.game.id, of }} />
          </FormGroup>
        </DialogBody>
      }
    />
  )
}

const describeTrack = (isConsole: boolean) =>
  isConsole
    ? t('shareBuildVersionDialog.trackConsoleDescription')
    : t('shareBuildVersionDialog.trackDescription')

const describeBuild = (isConsole: boolean) =>
  isConsole
    ? t('shareBuildVersionDialog.buildConsoleDescription')
    : t('shareBuildVersionDialog.buildDescription')

function Link({ place }: { place: SharedPlace }) {
  const { NIMBREL_BASE_URL: baseUrl, REDIRECT_URI: scheme } = useAppVars().vars
  const [isCopied, setIsCopied] = useState(false)
  const notify = useNotify()
  const link = makeShareLink(place, { baseUrl, scheme })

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
    notify.success(t('AppComponent.channel.shareBuildVersionDialog.copied'))
  }

  return (
    <>
      <div className={styles.linkBox}>
        <span className={styles.link} title={link}>
          {link}
        </span>
      </div>
      <div>
        <Button
          icon={isCopied ? <CheckIcon size={16} /> : <LinkVariantIcon size={16} />}
          onClick={() => void copy()}
        >
          {isCopied
            ? t('AppComponent.channel.shareBuildVersionLink.linkCopied')
            : t('AppComponent.channel.shareBuildVersionLink.copyLink')}
        </Button>
      </div>
    </>
  )
}

import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { t } from '../../texts/texts.ts'
import { CopyLinkButton, Dialog, DialogBody, DialogHeader, FormGroup } from '../../widgets/screen/screen.ts'
import { buildLabel } from '../face/describe-card.ts'
import type { CardDialogProps } from '../jobs/track-dialog.tsx'
import { makeShareLink } from './share-link.ts'
import type { SharedPlace } from './share-link.ts'
import styles from './track-menu.module.css'

/** Shows a link to the track, or to the build if the card has no track. */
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
  const notify = useNotify()
  const link = makeShareLink(place, { baseUrl, scheme })
  return (
    <>
      <div className={styles.linkBox}>
        <span className={styles.link} title={link}>
          {link}
        </span>
      </div>
      <div>
        <CopyLinkButton
          link={link}
          label={t('AppComponent.channel.shareBuildVersionLink.copyLink')}
          copiedLabel={t('AppComponent.channel.shareBuildVersionLink.linkCopied')}
          onCopied={() => notify.success(t('AppComponent.channel.shareBuildVersionDialog.copied'))}
        />
      </div>
    </>
  )
}

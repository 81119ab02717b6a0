import { useEffect, useState } from 'react'

import { fetchChannelById } from '../../../shared/api/channels/operations.ts'
import { fetchTrackById } from '../../../shared/api/tracks/operations.ts'
import { isLeft } from '../../../shared/core/result.ts'
import { once } from '../../foundation/backend/backend.ts'
import { useAPIAsyncParamContextNonAborting } from '../../foundation/bridge/api-async-param.tsx'
import { useTask } from '../../foundation/hooks/hooks.ts'
import { describeFailure, useNotify } from '../../foundation/overlay/overlay.ts'
import { useMember } from '../../foundation/state/state.ts'
import { usePlatforms } from '../../page-shell/shared-state/platforms.ts'
import { t } from '../../texts/texts.ts'
import { FormDialog } from '../../widgets/screen/screen.ts'
import { useRefusedUpload } from '../drop/upload-wish.ts'
import type { UploadWish } from '../drop/upload-wish.ts'
import {
  choosePlatform,
  matchChannelWithPlatformHints,
  pairHintsToPlatforms,
  queryPlatformHints,
} from '../engine/platform-hints.ts'
import type { PlatformHint, PlatformPair } from '../engine/platform-hints.ts'
import type { UploadTask } from '../engine/upload-task.ts'
import { resumeForm, startForm } from '../form/upload-choice.ts'
import type { UploadChoice } from '../form/upload-choice.ts'
import { UploadFormDialog } from '../form/upload-form.tsx'
import { useUploads } from '../uploads-context.ts'
import { UploadFailedDialog, UploadWaitingDialog } from './state-dialog.tsx'
import { StartingUpload } from './starting-upload.tsx'
import { fetchTrackWithHead, useHead } from './use-head.ts'
import type { TrackHead } from './use-head.ts'

interface UploadRequestProps {
  wish: UploadWish
  gameId: string
  /** The channel of this page. A new track is added to it. */
  channelId: string
  onClose(): void
}

/** Leads from a dropped or chosen folder to a running upload. */
export function UploadRequestDialog(props: UploadRequestProps) {
  const { wish, gameId, onClose } = props
  const platforms = usePlatforms()
  const hints = usePlatformHints(wish.folder)
  const head = useHead(gameId, wish.track)

  // After a lost connection the page reads the platforms again. A form that is already open stays.
  const isUnread = platforms.data.length === 0
  if (hints === null || (isUnread && platforms.isFetching) || head === undefined) {
    const text = t('AppComponent.overview.uploadStateModal.preparing')
    return <UploadWaitingDialog text={text} onCancel={onClose} />
  }
  if (isUnread && platforms.error) {
    return <UploadFailedDialog text={describeFailure(platforms.error.error) ?? ''} onClose={onClose} />
  }
  if (hints === 'no folder') {
    const text = t('AppComponent.overview.uploadStateModal.uploadInvalid')
    return <UploadFailedDialog text={text.replaceAll('<br/>', '\n')} onClose={onClose} />
  }
  const pairs = findPairs(wish, hints, platforms.data)
  if (pairs.length === 0) {
    const text = t('AppComponent.overview.uploadStateModal.invalidEntryPoint')
    return <UploadFailedDialog text={text} onClose={onClose} />
  }
  return <ReadyRequest {...props} pairs={pairs} headNow={head} />
}

interface TakingItsPlaceProps {
  /** Says why the track is not free. */
  children: string
  onConfirm(): void
  onClose(): void
}

/** Asks first, since this hub cannot know whether the other upload still runs. */
const TakingItsPlace = ({ children, onConfirm, onClose }: TakingItsPlaceProps) => (
  <FormDialog
    isQuestion
    title={t('AppComponent.overview.uploadModal.header')}
    action="Upload another build"
    onAction={onConfirm}
    onClose={onClose}
  >
    {children} Your build will take its place.
  </FormDialog>
)

/** Null until the folder has been searched. Closing the dialog cancels the search. */
function usePlatformHints(folder: string): readonly PlatformHint[] | 'no folder' | null {
  const [found, setFound] = useState<readonly PlatformHint[] | 'no folder' | null>(null)
  useEffect(() => {
    const query = queryPlatformHints(folder)
    void query.promise.then((answer) => {
      if (answer) setFound(isLeft(answer) ? 'no folder' : answer.right.hints)
    })
    return query.cancel
  }, [folder])
  return found
}

function findPairs(
  { track }: UploadWish,
  hints: readonly PlatformHint[],
  platforms: Parameters<typeof pairHintsToPlatforms>[1],
): readonly PlatformPair[] {
  if (!track) return pairHintsToPlatforms(hints, platforms)
  const pair = matchChannelWithPlatformHints(hints, track, platforms)
  return pair ? [pair] : []
}

interface ReadyRequestProps extends UploadRequestProps {
  pairs: readonly PlatformPair[]
  headNow: TrackHead | null
}

function ReadyRequest({ wish, gameId, channelId, pairs, headNow, onClose }: ReadyRequestProps) {
  const { namespace } = useMember()
  const uploads = useUploads()
  const notify = useNotify()
  const [started, setStarted] = useState<UploadTask | null>(null)
  const apiAsyncParam = useAPIAsyncParamContextNonAborting()
  const { running, run } = useTask<'upload' | 'back'>()
  /**
   * Set while the member is asked to confirm: a colleague has given the track another build since the form was opened.
   */
  const [late, setLate] = useState<UploadChoice | null>(null)
  /** The head that the form shows, and the track with the build that may be replaced without another question. */
  const [{ track, head }, setSeen] = useState({ track: wish.track, head: headNow })
  const [isSure, setIsSure] = useState(!head?.isComing)
  const place = { folder: wish.folder, placeId: wish.track?.id ?? channelId }
  const [refused, setRefused] = useRefusedUpload()
  const [form, setForm] = useState(() =>
    refused?.folder === place.folder && refused.placeId === place.placeId
      ? resumeForm(refused.form, pairs)
      : startForm(choosePlatform(pairs), head?.isSmart ? 'smartbuild' : 'buildinfo'),
  )

  async function startUnlessLate(choice: UploadChoice) {
    const channel = await once(fetchChannelById)({ apiAsyncParam, namespace, gameId, channelId })
    if (!isLeft(channel) && channel.right.archived)
      return notify.warn(
        'A colleague has archived this channel. Builds cannot be installed from it any more.',
      )
    const now = track && (await once(fetchTrackById)({ apiAsyncParam, namespace, gameId, trackId: track.id }))
    // If the track cannot be read, the upload itself reports why.
    if (now && !isLeft(now) && now.right.builds[0]?.build_id !== track.builds[0]?.build_id) setLate(choice)
    // If the head has no files yet, this upload fills it.
    else start({ ...choice, existingBuild: head?.buildToFill ?? choice.existingBuild })
  }

  function start(choice: UploadChoice) {
    const task = uploads.start({ namespace, gameId, gameArchivePath: wish.folder, ...choice })
    // The next upload from this folder begins with an empty form.
    setRefused(null)
    setLate(null)
    if (task) return setStarted(task)
    notify.info('Another upload to this track or build is still running.')
    onClose()
  }

  /** For the case that the member closes the dialog and brings the folder again. */
  const keepForm = () => setRefused({ ...place, form: { ...form, encryptionKey: '' } })

  /** Reads the track again: it may have kept the build of the refused upload, or a colleague may have changed it. */
  async function goBack() {
    keepForm()
    if (track) {
      const now = await fetchTrackWithHead({ apiAsyncParam, namespace, gameId, trackId: track.id })
      // With the old track, the member is still asked before the upload replaces a colleague's finished build.
      const isUnfinished = now?.head?.isComing || now?.head?.buildToFill
      setSeen({ track: isUnfinished ? now.track : track, head: now?.head ?? null })
      // The member has already agreed to take the place of that build.
      const isKnown = head?.isComing && now?.head?.build.id === head.build.id
      setIsSure(isKnown || !now?.head?.isComing)
    }
    setStarted(null)
  }

  function giveUp() {
    setRefused(null)
    onClose()
  }

  if (running === 'back') {
    const text = t('AppComponent.overview.uploadStateModal.preparing')
    return <UploadWaitingDialog text={text} onCancel={onClose} />
  }
  if (!isSure) {
    return (
      <TakingItsPlace onConfirm={() => setIsSure(true)} onClose={onClose}>
        Somebody is uploading a build to this track, or their upload was interrupted.
      </TakingItsPlace>
    )
  }
  if (started) {
    return (
      <StartingUpload
        task={started}
        isNewTrack={!wish.track}
        onFailure={keepForm}
        onBack={() => run(goBack, 'back')}
        onClose={onClose}
      />
    )
  }
  return (
    <>
      <UploadFormDialog
        namespace={namespace}
        gameId={gameId}
        gameArchivePath={wish.folder}
        pairs={pairs}
        form={form}
        onChange={(change) => setForm((current) => ({ ...current, ...change }))}
        track={
          wish.track
            ? { is: 'existing', id: wish.track.id, head: head?.build ?? null }
            : { is: 'new', channelId }
        }
        isBusy={running === 'upload'}
        onUpload={(choice) => run(() => startUnlessLate(choice), 'upload')}
        onClose={giveUp}
      />
      {late && (
        <TakingItsPlace onConfirm={() => start(late)} onClose={() => setLate(null)}>
          A colleague has just given this track another build.
        </TakingItsPlace>
      )}
    </>
  )
}

import { useEffect, useEffectEvent, useState } from 'react'
import type { ComponentProps } from 'react'
import { createPortal } from 'react-dom'

import type { Track } from '../../../shared/api/tracks/records.ts'
import type { ChannelDropArea } from '../../channels/places/places.ts'
import { useAppVars } from '../../foundation/bridge/app-vars.ts'
import { pathOfDropped } from '../../foundation/bridge/bridge.ts'
import { useWhenGone } from '../../foundation/hooks/hooks.ts'
import { useNotify } from '../../foundation/overlay/overlay.ts'
import { isPowerUser, isUserRoleAllowed, NIMBREL_ROLES } from '../../foundation/roles/roles.ts'
import { useMember } from '../../foundation/state/state.ts'
import { useSelectedGame } from '../../page-shell/game-choice/game-choice.ts'
import { UploadRequestDialog } from '../dialogs/upload-request.tsx'
import { useUploads } from '../uploads-context.ts'
import { DropCaption } from './drop-caption.tsx'
import { NO_DRAG, useDrag, useUploadWish } from './upload-wish.ts'
import { useFileDrag } from './use-file-drag.ts'

const { ADMIN, DEVELOPER, QA, USER } = NIMBREL_ROLES

function useMayDrop(): boolean {
  const { platform } = useAppVars().processInfo
  const { game } = useSelectedGame()
  const { roles } = useMember().user
  return (
    platform !== 'darwin' &&
    game?.is_default === false &&
    isUserRoleAllowed(roles, [ADMIN, DEVELOPER, QA, USER])
  )
}

/** Takes folders that are dropped on a channel's page, and opens the upload dialog for them. */
export function DropArea({ channel, isDisabled, onUploadComplete }: ComponentProps<typeof ChannelDropArea>) {
  const canAddTrack = isPowerUser(useMember().user.roles)
  const mayDrop = useMayDrop() && !isDisabled
  const uploads = useUploads()
  const notify = useNotify()
  const [page, setPage] = useState<HTMLElement | null>(null)
  const [drag, setDrag] = useDrag()
  const [wish, setWish] = useUploadWish()

  async function ask(file: File, track: Track | null) {
    const folder = await pathOfDropped(file)
    if (folder) setWish((current) => current ?? { folder, track })
  }
  useFileDrag(mayDrop ? page : null, {
    onOver: () =>
      setDrag((current) => (wish || current.isOverPage ? current : { ...current, isOverPage: true })),
    onLeave: () => setDrag(NO_DRAG),
    onDrop(file) {
      const { track } = drag
      if (wish || (!track && !canAddTrack)) return
      if (track && uploads.isBusy(track.id)) notify.info('A build is already being uploaded to this track.')
      else void ask(file, track)
    },
  })

  const readTracks = useEffectEvent(onUploadComplete)
  useEffect(() => uploads.events.subscribe('trackChange', () => readTracks()), [uploads])
  // A dialog of one page must not open on the next.
  useWhenGone(() => setWish(null))

  return (
    <>
      <span hidden ref={(mark) => setPage(mark?.closest('main') ?? null)} />
      {page &&
        (drag.isOverPage || drag.track) &&
        createPortal(<DropCaption isOverCard={drag.track !== null} canAddTrack={canAddTrack} />, page)}
      {wish && (
        <UploadRequestDialog
          wish={wish}
          gameId={channel.game_id}
          channelId={channel.id}
          onClose={() => setWish(null)}
        />
      )}
    </>
  )
}

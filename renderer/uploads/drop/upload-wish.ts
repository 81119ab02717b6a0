/** What the member drags over a channel's page, and the folder that they have given it. */
import { atom, useAtom } from 'jotai'

import { isSmartBuild } from '../../../shared/api/builds/flags.ts'
import type { Track } from '../../../shared/api/tracks/records.ts'
import type { CardInstallation } from '../../installation/installation.ts'
import type { UploadForm } from '../form/upload-choice.ts'

/** The card of a track. */
export type TrackCard = Pick<CardInstallation, 'destination'> & { track: Track }

export interface UploadWish {
  folder: string
  /** Null for a new track. */
  card: TrackCard | null
}

const wishAtom = atom<UploadWish | null>(null)
export const useUploadWish = () => useAtom(wishAtom)

interface RefusedUpload {
  folder: string
  /** The track, or the channel that was to get a new one. */
  placeId: string
  form: UploadForm
}

/** Whoever brings the same folder to the same place again goes on with what they have filled in. */
const refusedAtom = atom<RefusedUpload | null>(null)
export const useRefusedUpload = () => useAtom(refusedAtom)

/** Over the page, and over one of its cards. */
export interface Drag {
  isOverPage: boolean
  card: TrackCard | null
}
export const NO_DRAG: Drag = { isOverPage: false, card: null }

const dragAtom = atom(NO_DRAG)
export const useDrag = () => useAtom(dragAtom)

/** What the track delivers now, as far as an upload is concerned. */
export function readHead({ destination }: Pick<TrackCard, 'destination'>) {
  if (!destination) return null
  const { build, buildInfoBasicStatusPair: plain, smartBuildManifest: smart } = destination
  const status = plain?.status.status ?? smart?.status_string
  const isComing = status === 'UPLOADING' || status === 'BUILD_UPLOADING'
  const isThere = status === 'AVAILABLE' || status === 'BUILD_READY'
  return {
    build,
    isSmart: isSmartBuild(build),
    /** Somebody brings its files just now. */
    isComing,
    buildToFill: isComing || isThere ? undefined : build,
  }
}
